/*
 * Declares the requests that load and save the metrics of a trainer's dashboard. Saving takes the
 * record that loading returns plus a required `initialize_only` flag, and answers with a
 * preferences record again.
 */
import { request } from '../member';

export interface TrainerDashboardPreferences {
  readonly user_id: string;
  readonly metrics: readonly string[];
  /** False until a selection has been saved. */
  readonly configured?: boolean;
}

export const trainerDashboardMembers = {
  trainerDashboardGet: request<[], TrainerDashboardPreferences>('trainerDashboard:get'),
  trainerDashboardSave: request<
    [preferences: TrainerDashboardPreferences & { readonly initialize_only: boolean }],
    TrainerDashboardPreferences
  >('trainerDashboard:save'),
};
