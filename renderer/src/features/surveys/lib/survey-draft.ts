import type { FormSchema } from '@shared/surveys/form-schema';
import { changedFields } from '@/lib/changed-fields';
import { mergeItems } from '@/lib/merge-items';
import { withIds } from './form-edits';
import { createEmptyFormSchema } from './form-factories';
import type { SurveyDetail, SurveyRow } from './survey-records';

/** What the builder edits. */
export interface SurveyDraft {
  readonly schema: FormSchema;
  readonly name: string;
  readonly description: string;
  /** Empty for no recurrence. */
  readonly recurrence: string;
  readonly time: string | null;
  /** Set elsewhere; kept so that a save doesn't drop them. */
  readonly laterTimes: readonly string[];
  /** The form as it was read, perhaps without ids. */
  readonly stored: FormSchema | null;
}

export const toSurveyDraft = (survey: SurveyDetail): SurveyDraft => ({
  schema: withIds(survey.configuration ?? createEmptyFormSchema(survey.id, survey.name)),
  name: survey.name,
  description: survey.description ?? '',
  recurrence: survey.rruleString ?? '',
  time: survey.scheduledTimes,
  laterTimes: survey.scheduledTimesAll.slice(1),
  stored: survey.configuration,
});

/** Updates are merged into the row, so a cleared schedule must be sent as null. */
export const draftColumns = (draft: SurveyDraft): Partial<SurveyRow> => ({
  name: draft.name,
  description: draft.description,
  rrule_string: draft.recurrence || null,
  scheduled_times: draft.time ? [...new Set([draft.time, ...draft.laterTimes])] : null,
  configuration: draft.schema,
});

const mergeForms = (own: FormSchema, base: FormSchema, latest: FormSchema): FormSchema => ({
  ...latest,
  ...changedFields(own, base),
  pages: mergeItems(own.pages, base.pages, latest.pages, (mine, before, theirs) => ({
    ...theirs,
    ...changedFields(mine, before),
    elements: mergeItems(mine.elements, before.elements, theirs.elements),
  })),
});

/** What `own` changed since `base`, on top of what a colleague has stored meanwhile. */
export function rebaseDraft(own: SurveyDraft, base: SurveyDraft, latest: SurveyDraft): SurveyDraft {
  // Missing ids are new whenever they are read, so an unchanged form stays as it is.
  const isUnchanged = JSON.stringify(latest.stored) === JSON.stringify(base.stored);
  return {
    ...latest,
    ...changedFields(own, base),
    schema: isUnchanged ? own.schema : mergeForms(own.schema, base.schema, latest.schema),
  };
}
