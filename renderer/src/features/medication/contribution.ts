import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  // Saved layouts know the panel by this older id.
  panels: { steroidPlotter: lazy(() => import('./panels/medication-panel'), 'MedicationPanel') },
};
