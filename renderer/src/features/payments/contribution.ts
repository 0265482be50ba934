/*
 * Registers the payments page under `admin-payments` and loads its code on demand.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: { 'admin-payments': lazy(() => import('./pages/payments-page'), 'PaymentsPage') },
};
