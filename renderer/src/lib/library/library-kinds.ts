/*
 * Ties each kind of template library to the mirrored entity that holds its rows and the tab that
 * lists them, and builds the filters that pick the templates out of that entity.
 */
import type { LibraryKind } from '@shared/library/template-folders';
import type { PageFilter } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import { whereEquals, whereMissing } from '../query/filters';
import type { TabType } from '../tabs/tab-types';

interface Library {
  /** Contract templates aren't mirrored. */
  readonly entity: EntityName | null;
  readonly listTab: TabType;
}

/**
 * `satisfies` makes a missing kind a type error, while `as const` keeps the literal names from
 * which `LibraryEntity` is derived.
 */
export const LIBRARIES = {
  workout: { entity: 'workoutTemplates', listTab: 'workout-template-list' },
  nutrition: { entity: 'nutritionTemplates', listTab: 'nutrition-template-list' },
  supplement: { entity: 'supplementTemplates', listTab: 'supplement-template-list' },
  habit: { entity: 'companyHabitTemplates', listTab: 'habit-template-list' },
  phase: { entity: 'phases', listTab: 'phase-template-list' },
  survey: { entity: 'surveys', listTab: 'survey-list' },
  task: { entity: 'taskTemplates', listTab: 'task-templates' },
  contract: { entity: null, listTab: 'contract-templates' },
} as const satisfies Record<LibraryKind, Library>;

export type LibraryEntity = NonNullable<(typeof LIBRARIES)[LibraryKind]['entity']>;

/** Which rows of a kind's entity are templates. Phases are the one personal library. */
export function libraryConditions(
  kind: LibraryKind,
  actor: string | undefined,
  company: string | undefined,
): PageFilter[] {
  // Returns before the company is looked at: a phase is chosen by its user and its `is_template`
  // flag.
  if (kind === 'phase') {
    return [
      whereEquals('user_id', actor),
      { field: 'is_template', type: 'boolean', op: 'eq', value: true },
    ];
  }
  // Surveys need a second condition, which leaves out those with a `client_contract_id`.
  const ofCompany = whereEquals('company_id', company);
  return kind === 'survey' ? [ofCompany, whereMissing('client_contract_id')] : [ofCompany];
}
