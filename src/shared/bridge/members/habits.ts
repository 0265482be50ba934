/*
 * Carries the listed habits of one client from one phase to another, in a single call that names
 * no result type.
 */
import { request } from '../member';

export const habitMembers = {
  rolloverHabits:
    request<
      [
        {
          readonly clientId: string;
          readonly fromPhaseId: string;
          readonly toPhaseId: string;
          readonly habitIds: readonly string[];
        },
      ]
    >('phases:rolloverHabits'),
};
