/*
 * Flattens an adopted program's nested snapshot into one list of rows per table. Each level is
 * walked inside its parent, whose id goes into the child row as its link. Ids and times come from
 * the program, not from a generator or clock, so the same program gives the same rows wherever
 * this runs.
 */
import type { ProgramInstance, ProgramSnapshot } from './program-snapshot';

/** Parents before their children. */
export const PROGRAM_TABLES = ['phases', 'workout_plans', 'workouts', 'workout_exercises'] as const;

export type ProgramRows = Readonly<
  Record<(typeof PROGRAM_TABLES)[number], { id: string; [column: string]: unknown }[]>
>;

/** As much of an adopted program as its rows are made from. */
export type AdoptedProgram = Omit<ProgramInstance, 'snapshot'> & {
  readonly snapshot: Pick<ProgramSnapshot, 'phases'>;
};

/** The ordinary rows that a program becomes, in the mirror and on the server alike. */
export function materializeProgramRows(program: AdoptedProgram): ProgramRows {
  const { created_at, created_by, client_contract_id } = program;
  // Spread after a part's own fields, so these win on a shared name. `created_by` stays out
  // because workout rows carry none.
  const common = {
    user_id: program.user_id,
    company_id: program.company_id,
    created_at,
    updated_at: created_at,
    deleted_at: null,
  };
  const rows: ProgramRows = { phases: [], workout_plans: [], workouts: [], workout_exercises: [] };
  // The child list is taken out at each level before the rest is spread; otherwise `plans`,
  // `workouts` or `entries` would end up as a column of the row.
  for (const { plans, ...phase } of program.snapshot.phases) {
    rows.phases.push({
      ...phase,
      ...common,
      intent: 'other',
      notes: null,
      color_hint: null,
      target_outcomes: {},
      created_by,
      is_template: false,
    });
    for (const { workouts, ...plan } of plans) {
      rows.workout_plans.push({
        ...plan,
        ...common,
        phase_id: phase.id,
        client_contract_id,
        created_by,
        published_at: created_at,
        version_no: 1,
        is_template: false,
        template_id: null,
        description: null,
        notes: null,
        archived_at: null,
      });
      for (const { entries, ...workout } of workouts) {
        rows.workouts.push({
          ...workout,
          ...common,
          workout_plan_id: plan.id,
          rrule: null,
          scheduled_time: null,
        });
        for (const entry of entries) {
          rows.workout_exercises.push({
            ...entry,
            ...common,
            workout_id: workout.id,
            created_by,
            equipment_variant_id: null,
            display_name: null,
          });
        }
      }
    }
  }
  return rows;
}
