/*
 * Picks the custom fields to show for one kind of entity, and converts their values between
 * storage and the text of an input.
 */
import { finiteOrNull } from '@shared/core/numbers';
import {
  type CustomFieldEntityType,
  type CustomFieldItem,
  definitionAppliesTo,
  type FieldType,
} from './custom-fields';

/**
 * Fields with an equal orderIndex go by name. The filter makes a new array, so the sort leaves
 * `definitions` in its order.
 */
export const fieldsFor = (definitions: readonly CustomFieldItem[], kind: CustomFieldEntityType) =>
  definitions
    .filter((field) => field.isVisible && definitionAppliesTo(field, kind))
    .sort((a, b) => a.orderIndex - b.orderIndex || a.name.localeCompare(b.name));

/** A stored value as its input holds it. */
export function fieldText(value: unknown): string {
  if (value === null || value === undefined) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export function storedValue(type: FieldType, text: string): string | number | boolean | null {
  // Must precede the test for blank text: an empty boolean is false, not null.
  if (type === 'boolean') return text === 'true';
  if (text.trim() === '') return null;
  return type === 'number' ? finiteOrNull(text) : text;
}
