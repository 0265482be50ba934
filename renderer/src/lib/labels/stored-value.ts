import { isText, isUuid } from '@shared/core/guards';
import { DATE_COLUMN } from '@shared/days/civil-day';
import type { TFunction } from 'i18next';
import { i18n } from '@/i18n';
import { enumLabel } from '@/lib/enum-label';
import { formatCalendarDate, formatDateTime, formatUpTo, NO_VALUE } from '@/lib/format';
import { goalCategoryLabel } from '@/lib/goal-category';
import { personNameOf } from '@/lib/person-name';
import { describeRule } from '@/lib/rrule/describe-rule';
import { useLookupStore } from '@/stores/lookup-store';

/** The whole text: a note may begin with a date, too. */
const TIMESTAMP = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d[\d:.]*(Z|[+-][\d:]+)?$/;

const RULE = /^(RRULE:)?FREQ=/;

const ENUMS: Readonly<Record<string, string>> = {
  'client_contracts.status': 'contractStatus',
  'client_goals.status': 'goalStatus',
  'client_notes.category': 'noteCategory',
  'habits.kind': 'habitKind',
  'habits.schedule_kind': 'habitSchedule',
  'phases.intent': 'phaseIntent',
  'user_company_roles.role': 'actorRole',
  'profiles.gender': 'gender',
  'profiles.fitness_level': 'fitnessLevel',
  'tasks.status': 'taskStatus',
  'tasks.priority': 'taskPriority',
};

/**
 * A value as the screens write it, not as it is stored. Undefined for a list, an object or a file. `field`
 * is the table and the column, as in "profiles.gender".
 */
export function storedValueText(t: TFunction, field: string, value: unknown): string | undefined {
  if (value === null || value === undefined || value === '') return NO_VALUE;
  if (typeof value === 'boolean') return t(value ? 'common.yes' : 'common.no');
  if (typeof value === 'number') return formatUpTo(value, 3);
  if (!isText(value)) return undefined;
  if (DATE_COLUMN.test(value)) return formatCalendarDate(value, value);
  if (TIMESTAMP.test(value)) return formatDateTime(value, value);
  if (RULE.test(value)) return describeRule(value, t);
  if (field === 'client_goals.category') return goalCategoryLabel(value, i18n.language);
  const enumeration = ENUMS[field];
  if (enumeration) return enumLabel(t, enumeration, value, value);
  const name = personNameOf(useLookupStore.getState().getProfile(value));
  return name || (isUuid(value) ? undefined : value);
}
