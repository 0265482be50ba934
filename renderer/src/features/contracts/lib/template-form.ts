/*
 * Turns a contract template into the text of a form and the form back into a request. `fields`
 * holds only what was entered, laid over the template's own seeds, so `seedText` and
 * `templateBodyOf` need the same template that filled the form.
 */
import type {
  V2ContractTemplate,
  V2CreateContractTemplateRequest,
} from '@shared/contracts/contract-types';
import { fieldText, storedValue } from '@/features/tasks/lib/custom-field-values';
import type { CustomFieldItem } from '@/features/tasks/lib/custom-fields';

export const templateFormOf = (template: V2ContractTemplate | undefined) => ({
  name: template?.name ?? '',
  description: template?.description ?? '',
  duration: String(template?.duration_days ?? ''),
  goals: (template?.goal_seeds ?? []).map((seed, index) => ({ key: String(index), seed })),
  /** What was entered, by definition. The other seeds stay as they are. */
  fields: {} as Readonly<Record<string, string>>,
});
export type TemplateForm = ReturnType<typeof templateFormOf>;

/**
 * An emptied field is an empty string, which `??` keeps; the template's value doesn't come back.
 */
export const seedText = (
  template: V2ContractTemplate | undefined,
  form: TemplateForm,
  id: string,
) =>
  form.fields[id] ??
  fieldText(template?.custom_field_seeds?.find((seed) => seed.field_definition_id === id)?.value);

export function templateBodyOf(
  template: V2ContractTemplate | undefined,
  { name, description, duration, goals, fields }: TemplateForm,
  definitions: readonly CustomFieldItem[],
): V2CreateContractTemplateRequest {
  // The presence of an id in `fields` decides, not its text. A cleared field is missing from
  // `kept` and from `entered`, which removes its seed.
  const kept = (template?.custom_field_seeds ?? []).filter(
    (seed) => !(seed.field_definition_id in fields),
  );
  const entered = definitions.flatMap(({ id, fieldType }) => {
    const text = fields[id];
    return text?.trim() ? { field_definition_id: id, value: storedValue(fieldType, text) } : [];
  });
  // An empty duration becomes null, while "0" is sent as 0.
  return {
    name: name.trim(),
    description: description.trim() || null,
    duration_days: duration ? Number(duration) : null,
    goal_seeds: goals.map(({ seed }) => ({ ...seed, title: seed.title.trim() })),
    custom_field_seeds: [...kept, ...entered],
  };
}
