import type { TFunction } from 'i18next';

/** Enumerations whose labels are in a group of their feature. */
const REUSED_ENUM_PATHS: Readonly<Record<string, string>> = {
  surveyType: 'surveys.type',
  habitKind: 'habits.kind',
  habitSchedule: 'habits.scheduleKindOption',
  questionType: 'surveys.builder.toolbox',
  contractStatus: 'contracts.status',
  serviceKind: 'payments.serviceKind',
  paymentInterval: 'payments.interval',
  offerStatus: 'payments.offerStatus',
  purchaseStatus: 'payments.purchaseStatus',
  taskStatus: 'tasks.status',
  taskPriority: 'tasks.priority',
  workoutSessionStatus: 'workouts.session.status',
  supplementPlanStatus: 'supplements.planStatus',
  progressCategory: 'clients.progress.categories',
  recipeCategory: 'nutrition.recipes.category',
  recipeDifficulty: 'nutrition.recipes.difficulty',
  calendarCategory: 'clients.calendar.category',
};

/** A stored token made readable: "not_started" reads "Not Started". */
export function humanizeEnumValue(value: string): string {
  return value
    .replace(/[_\-\s]+/g, ' ')
    .trim()
    .replace(/[\p{L}\p{N}]+/gu, capitalize);
}

const capitalize = (word: string) => {
  const [first = ''] = word;
  return first.toUpperCase() + word.slice(first.length);
};

/**
 * The label of a stored value: of the catalogue, else the fallback, else what the enumeration calls
 * unknown, else the value made readable.
 */
export function enumLabel(
  t: TFunction,
  enumName: string,
  value: string | null | undefined,
  fallback?: string,
): string {
  if (!value) return fallback ?? '';
  const path = REUSED_ENUM_PATHS[enumName] ?? `enums.${enumName}`;
  // The keys are typed, but a value that the server adds tomorrow is in no type.
  const look = t as unknown as (key: string, options: object) => unknown;
  const labelOf = (token: string) => {
    const found = look(`${path}.${token}`, {
      defaultValue: '',
      // A colon in a value names no group, and a value that names a group has no label.
      nsSeparator: false,
      returnObjects: true,
    });
    return typeof found === 'string' ? found : '';
  };
  return labelOf(value) || (fallback ?? (labelOf('unknown') || humanizeEnumValue(value)));
}
