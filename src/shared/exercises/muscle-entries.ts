/** Reads how strongly an exercise works each muscle, in all the forms that have been stored. */
import { asRecord, isOneOf, isRecord, textOrNull, type UnknownRecord } from '../core/guards';
import { jsonValue } from '../core/json-column';
import { clamp, finiteOrNull } from '../core/numbers';
import { MUSCLE_ROLES, type MuscleRole, ROLE_PERCENT } from '../training/muscle-roles';

/** The entries of a bare list or of its envelope, either of them also as JSON text. */
export function parseMuscleEngagementEntries(raw: unknown): UnknownRecord[] {
  const value = jsonValue(raw);
  const { muscle_engagements, engagements } = asRecord(value);
  const list = Array.isArray(value) ? value : (muscle_engagements ?? engagements);
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

export const muscleEngagementId = (entry: UnknownRecord): string | null =>
  textOrNull(entry.muscle_id) ?? textOrNull(entry.muscleId);

export const muscleEngagementName = (entry: UnknownRecord): string | null =>
  textOrNull(entry.muscle_name) ?? textOrNull(entry.muscleName);

export function muscleEngagementRole(entry: UnknownRecord): MuscleRole | null {
  const role = textOrNull(entry.role)?.toLowerCase();
  return isOneOf(MUSCLE_ROLES, role) ? role : null;
}

/** 0 to 100. An entry without a figure has the default of its role. */
export function muscleEngagementPercent(entry: UnknownRecord): number {
  // `intensity` is the older name.
  const figures = [entry.engagement_percentage, entry.engagementPercentage, entry.intensity];
  const figure = figures.find((value) => typeof value === 'number');
  const percent = figure ?? ROLE_PERCENT[muscleEngagementRole(entry) ?? 'secondary'];
  return clamp(finiteOrNull(percent) ?? 0, 0, 100);
}
