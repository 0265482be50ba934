import { z } from 'zod';
import type { TableRow } from '../sdk/table-row';
import { LANGUAGES } from '../text/language';
import { ACTIVITY_TYPES } from '../training/activity-types';
import { compileProgramTemplate } from './compile-program-template';
import type { ProgramInstance, ProgramSnapshot } from './program-snapshot';
import type { ProgramTemplate } from './program-template';
import { uuid } from './template-checks';

/** The compiler checks the dates, since it knows which of them a template needs. */
export const programAdoptionInputSchema = z.strictObject({
  /** Chosen by the page, once for a filled form. It becomes the program's id. */
  operation_id: z.string().refine(uuid),
  template_id: z.string(),
  content_version: z.int(),
  locale: z.enum(LANGUAGES),
  adopted_at: z.iso.datetime({ offset: true }),
  start_date: z.string().optional(),
  race_date: z.string().optional(),
  not_before: z.string().optional(),
});

export type ProgramAdoptionInput = Readonly<z.infer<typeof programAdoptionInputSchema>>;

export interface ProgramAdoptionRecord {
  readonly id: string;
  readonly owner_id: string;
  /** As compiled here until acknowledged, then the server's. */
  readonly program: ProgramInstance;
  readonly request: ProgramAdoptionInput;
  /** Empty for an adoption that was made on another device. */
  readonly fingerprint: string;
  readonly status: 'pending' | 'acknowledged' | 'failed';
  readonly error: string | null;
  readonly error_code?: string | null;
  readonly error_status?: number | null;
  /** Failed sends so far. */
  readonly attempts: number;
  /** Epoch milliseconds; 0 for at once. */
  readonly retry_at: number;
  readonly updated_at: string;
}

/** A contract that a client can receive programs on. */
export interface ProgramTarget {
  readonly id: string;
  readonly client_id: string;
  readonly company_id: string;
  readonly title: string;
  readonly status: string | null;
  readonly start_date: string | null;
  readonly end_date: string | null;
}

/** `exercises` are live rows; the program may use the shared ones and the company's own. */
export function compileAdoption(
  template: ProgramTemplate,
  request: ProgramAdoptionInput,
  exercises: readonly Pick<TableRow<'exercises'>, 'id' | 'company_id' | 'is_retired'>[],
  companyId: string | null,
): Promise<ProgramSnapshot> {
  return compileProgramTemplate(template, {
    ...request,
    exercise_ids: exercises
      .filter((row) => !row.is_retired && (!row.company_id || row.company_id === companyId))
      .map(({ id }) => id),
    activity_types: ACTIVITY_TYPES.map(({ key }) => key),
  });
}

export const exerciseIdsOf = ({ phases }: ProgramTemplate): string[] =>
  phases
    .flatMap((phase) => phase.workouts)
    .flatMap((workout) => workout.entries)
    .flatMap((entry) => entry.exercise_id ?? []);
