/*
 * Registers the help page under the key help, behind a dynamic import.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: { help: lazy(() => import('./pages/help-page'), 'HelpPage') },
};
