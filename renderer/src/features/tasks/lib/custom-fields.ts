/*
 * Defines the types and targets of custom fields, maps their stored rows to items, and makes and
 * checks field keys. The targets of a field travel as one comma-separated text, which splitTargets
 * takes apart again whenever a field is matched with an entity kind.
 */
import { isOneOf, isText } from '@shared/core/guards';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import type { TableRow } from '@shared/sdk/table-row';
import { textList } from './task-models';

export const FIELD_TYPES = ['text', 'number', 'date', 'boolean', 'select'] as const;
export type FieldType = (typeof FIELD_TYPES)[number];

export const CUSTOM_FIELD_TARGETS = ['task', 'epic', 'client', 'client_contract'] as const;
export type CustomFieldEntityType = (typeof CUSTOM_FIELD_TARGETS)[number];

/**
 * `satisfies` makes the compiler demand a column for each target, while `as const` keeps the
 * literal column names.
 */
export const ENTITY_FIELD_BY_TYPE = {
  task: 'task_id',
  epic: 'epic_id',
  client: 'client_id',
  client_contract: 'client_contract_id',
} as const satisfies Record<CustomFieldEntityType, string>;

/**
 * An unknown type is treated as text instead of being refused.
 */
export const normalizeFieldType = (value: unknown): FieldType =>
  isOneOf(FIELD_TYPES, value) ? value : 'text';

/**
 * A row without a key uses its id. Targets given as a list are joined, so "task" and "epic" become
 * "task, epic", while a text is kept as it is. Without any targets the field applies to tasks.
 */
export const toCustomFieldItem = (row: TableRow<'custom_field_definitions'>) => ({
  id: row.id,
  key: row.key ?? row.id,
  name: row.name ?? '',
  description: row.description ?? '',
  fieldType: normalizeFieldType(row.field_type),
  fieldGroup: row.field_group ?? null,
  appliesTo: isText(row.applies_to)
    ? row.applies_to
    : textList(row.applies_to ?? ['task']).join(', '),
  isRequired: row.is_required ?? false,
  isVisible: row.is_visible ?? true,
  options: textList(row.options),
  orderIndex: row.order_index ?? 0,
});
export type CustomFieldItem = ReturnType<typeof toCustomFieldItem>;

export const toCustomFieldValueItem = (row: TableRow<'custom_field_values'>) => ({
  id: row.id,
  fieldDefinitionId: row.field_definition_id ?? '',
  taskId: row.task_id ?? null,
  epicId: row.epic_id ?? null,
  value: row.value,
});
export type CustomFieldValueItem = ReturnType<typeof toCustomFieldValueItem>;

/**
 * For a new field that is given none: "Schuhgröße (EU)" has the key "schuhgrosse_eu", and the next
 * field of that name "schuhgrosse_eu_2". A name without a Latin letter has "field".
 */
export function keyFromName(name: string, others: readonly CustomFieldItem[]): string {
  // Folded text such as "2. satz!" becomes "2_satz_", and then "satz", because a key must begin
  // with a letter and the trailing underscore is cut.
  const key =
    foldExerciseSearchText(name)
      .replace(/[^a-z0-9]+/g, '_')
      .replace(/^[^a-z]+|_$/g, '') || 'field';
  let free = key;
  // With "size" and "size_2" taken, the loop stops at "size_3".
  for (let number = 2; others.some((other) => other.key === free); number += 1)
    free = `${key}_${number}`;
  return free;
}

/** Lower-case letters, digits and underscores, and no other field's. */
export const isFreeKey = (key: string, others: readonly CustomFieldItem[]): boolean =>
  /^[a-z][a-z0-9_]*$/.test(key) && others.every((other) => other.key !== key);

/**
 * Blank entries are dropped, so "task, ,epic" gives two targets and an empty text none.
 */
export const splitTargets = (appliesTo: string): string[] =>
  appliesTo
    .split(',')
    .map((kind) => kind.trim())
    .filter(Boolean);

/**
 * Compares whole entries, since a plain text search would find "client" within "client_contract".
 */
export const definitionAppliesTo = (item: CustomFieldItem, kind: CustomFieldEntityType): boolean =>
  splitTargets(item.appliesTo).includes(kind);
