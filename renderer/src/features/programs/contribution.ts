/*
 * Offers the program studio as a page whose code loads on demand.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'program-studio': lazy(() => import('./pages/program-studio-page'), 'ProgramStudioPage'),
  },
};
