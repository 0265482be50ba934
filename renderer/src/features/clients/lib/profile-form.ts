/*
 * Carries a client's profile from its stored columns to form text and back. `profileValues` makes
 * a string of each column in the reader's units, `profileErrors` checks the edited strings against
 * the ones first shown, and `profileChanges` converts only the edited ones for storing. All of
 * them rely on the same column groups and on the same unit scale for height and weight, so the
 * initial strings must be made with the same units as the edited ones.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { isDayKey } from '@shared/days/civil-day';
import type { Profile } from '@shared/people/person';
import type { TFunction } from 'i18next';
import type { FormErrors } from '@/hooks/use-draft-form';
import { isEmailAddress } from '@/lib/email-address';
import { enumLabel } from '@/lib/enum-label';
import { calendarDatePart, todayLocalKey, type UnitSystem, unitScale } from '@/lib/format';

/** The profile's columns by group, each with the key of its label. View and form follow it. */
export const PROFILE_GROUPS = [
  [
    'sectionPersonal',
    [
      ['first_name', 'firstName'],
      ['last_name', 'lastName'],
      ['email', 'email'],
      ['phone', 'phone'],
      ['date_of_birth', 'dateOfBirth'],
      ['gender', 'gender'],
    ],
  ],
  [
    'sectionFitness',
    [
      ['height_cm', 'height'],
      ['weight_kg', 'weight'],
      ['fitness_level', 'fitnessLevel'],
      ['bio', 'bio'],
    ],
  ],
  [
    'sectionAddress',
    [
      ['address_street', 'street'],
      ['address_city', 'city'],
      ['address_postal_code', 'postalCode'],
      ['address_state', 'state'],
    ],
  ],
  [
    'sectionEmergencyContact',
    [
      ['emergency_contact_name', 'name'],
      ['emergency_contact_phone', 'phone'],
      ['emergency_contact_relationship', 'relationship'],
    ],
  ],
] as const;

/**
 * Derived from the groups, so a column added there must also be a column that the functions below
 * can read and write as text, or be listed in `BODY`.
 */
export type ProfileColumn = (typeof PROFILE_GROUPS)[number][1][number][0];

/** The tokens that the clients' app stores in these columns, beside free text of older versions. */
export const PROFILE_CHOICES = {
  gender: ['female', 'male', 'other'],
  fitness_level: ['beginner', 'intermediate', 'advanced'],
} as const;

export const hasChoices = (column: ProfileColumn): column is keyof typeof PROFILE_CHOICES =>
  column in PROFILE_CHOICES;

const CHOICE_LABELS = { gender: 'gender', fitness_level: 'fitnessLevel' } as const;

/**
 * The text itself is passed along as the fallback, so free text that is no known token can still
 * be shown. Null becomes an empty string.
 */
export const choiceLabel = (
  t: TFunction,
  column: keyof typeof PROFILE_CHOICES,
  text: string | null | undefined,
): string => enumLabel(t, CHOICE_LABELS[column], text, text ?? '');

/**
 * A missing value is an empty string here, never null, which lets edits be found by plain
 * comparison.
 */
export type ProfileValues = Readonly<Record<ProfileColumn, string>>;

const COLUMNS = PROFILE_GROUPS.flatMap(([, fields]) =>
  fields.map(([column]): ProfileColumn => column),
);

/** Many people type a height in metres: "1,80". */
const BODY = {
  height_cm: { unit: 'cm', min: 50, max: 300 },
  weight_kg: { unit: 'kg', min: 10, max: 700 },
};

export const isBodyColumn = (column: ProfileColumn): column is keyof typeof BODY => column in BODY;

/**
 * The scale converts both ways: `toShown` for display and limits, `toStored` for saving.
 */
export const bodyScale = (column: keyof typeof BODY, units: UnitSystem) =>
  unitScale(BODY[column].unit, units);

export function profileValues(profile: Partial<Profile>, units: UnitSystem): ProfileValues {
  // The order of the checks matters: the date is cut to its calendar part, other text passes
  // through, and only height and weight are converted as numbers.
  const textOf = (column: ProfileColumn): string => {
    if (column === 'date_of_birth') return calendarDatePart(profile[column]) ?? '';
    if (!isBodyColumn(column)) return profile[column] ?? '';
    const stored = finiteOrNull(profile[column]);
    return stored === null ? '' : String(bodyScale(column, units).toShown(stored));
  };
  return Object.fromEntries(COLUMNS.map((column) => [column, textOf(column)])) as ProfileValues;
}

/** In the unit that is typed. */
export function bodyRange(column: keyof typeof BODY, units: UnitSystem) {
  // The limits are rounded inwards, so that the whole numbers named in the message lie within the
  // stored range. A shown minimum of 22.05 would become 23, a shown maximum of 118.1 would become
  // 118.
  const { toShown } = bodyScale(column, units);
  const { min, max } = BODY[column];
  return { min: Math.ceil(toShown(min)), max: Math.floor(toShown(max)) };
}

export function profileErrors(
  t: TFunction,
  values: ProfileValues,
  units: UnitSystem,
  stored: ProfileValues,
): FormErrors<ProfileValues> {
  // What is stored already keeps nobody from changing another field.
  const bodyError = (column: keyof typeof BODY) => {
    // The range test is negated on purpose: "1,80" becomes NaN, for which both comparisons are
    // false, so it is reported too. Writing it as two "outside" comparisons would let NaN pass.
    const [typed, range] = [Number(values[column]), bodyRange(column, units)];
    return (
      values[column] !== '' &&
      values[column] !== stored[column] &&
      !(typed >= range.min && typed <= range.max) &&
      t('clients.information.outOfRange', range)
    );
  };
  // A field that is false has no error. The first name and the date are checked even when
  // untouched, whereas email, height and weight are checked only once they differ from what is
  // stored. Day keys compare as text, so a date of birth after today is refused.
  return {
    first_name: !values.first_name.trim() && t('clients.information.firstNameRequired'),
    email:
      values.email !== stored.email &&
      !isEmailAddress(values.email.trim()) &&
      t('clients.information.emailInvalid'),
    date_of_birth:
      values.date_of_birth !== '' &&
      !(isDayKey(values.date_of_birth) && values.date_of_birth <= todayLocalKey()) &&
      t('clients.information.dateInvalid'),
    height_cm: bodyError('height_cm'),
    weight_kg: bodyError('weight_kg'),
  };
}

/** Only what was edited: converting an untouched weight back from pounds would make it drift. */
export function profileChanges(
  values: ProfileValues,
  initial: ProfileValues,
  units: UnitSystem,
  bodyAccess: boolean,
): Partial<Profile> {
  const changes: { -readonly [Column in keyof Profile]?: Profile[Column] } = {};
  // The raw strings are compared before trimming, so an added space counts as an edit, though the
  // trimmed text is what gets saved.
  for (const column of COLUMNS.filter((each) => values[each] !== initial[each])) {
    const text = values[column].trim();
    // A cleared field is stored as null, and so is one with nothing but spaces. Without body
    // access, edits to height and weight are left out of the result.
    if (!isBodyColumn(column)) changes[column] = text || null;
    else if (bodyAccess)
      changes[column] = text ? bodyScale(column, units).toStored(Number(text)) : null;
  }
  return changes;
}
