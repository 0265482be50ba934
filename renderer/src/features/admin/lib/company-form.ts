/*
 * Names the company columns the form works with and checks one typed value at a time. The flat
 * field list and the field type are both derived from `COMPANY_SECTIONS`, so a column added there
 * reaches both, and `problemOf` accepts any value for it until it gets a case of its own.
 */
import type { UnknownRecord } from '@shared/core/guards';
import type { CompanyIntakeSettings } from '@shared/surveys/intake';
import { isCountryCode } from '@/lib/countries';
import { isEmailAddress } from '@/lib/email-address';

export const INTAKE_FIELD_MAX_LENGTH = 500;

/** The columns of the company's row, by the section of the form that shows them. */
export const COMPANY_SECTIONS = {
  general: ['name', 'company_type', 'email', 'phone', 'website', 'logo_url'],
  address: [
    'address_street',
    'address_postal_code',
    'address_city',
    'address_state',
    'address_country',
  ],
  legal: [
    'owner_first_name',
    'owner_last_name',
    'company_registration_number',
    'tax_number',
    'vat_number',
  ],
} as const;

export const COMPANY_FIELDS = Object.values(COMPANY_SECTIONS).flat();

export type FormField = (typeof COMPANY_FIELDS)[number] | keyof CompanyIntakeSettings;
export type FormEdits = Readonly<Partial<Record<FormField, string>>>;

/** Older companies hold numbers in some of these columns. */
export const textOf = (stored: UnknownRecord, field: FormField): string =>
  String(stored[field] ?? '');

export const isHttpUrl = (text: string): boolean =>
  /^https?:\/\//i.test(text) && URL.canParse(text);

type Problem =
  | 'nameRequired'
  | 'emailRequired'
  | 'emailInvalid'
  | 'urlInvalid'
  | 'replyNoteTooLong'
  | 'countryInvalid';

/**
 * Gives false when nothing is wrong, which is what a failed `&&` leaves. Length counts after
 * trimming: 500 characters pass as a reply note, 501 don't.
 */
export function problemOf(field: FormField, value: string): Problem | false {
  const text = value.trim();
  const isTooLong = text.length > INTAKE_FIELD_MAX_LENGTH;
  switch (field) {
    case 'name':
      return text === '' && 'nameRequired';
    case 'email':
      return text === '' ? 'emailRequired' : !isEmailAddress(value) && 'emailInvalid';
    case 'logo_url':
      return text !== '' && !isHttpUrl(text) && 'urlInvalid';
    case 'privacy_url':
    case 'imprint_url':
      // Too long counts as an invalid address here, without a message of its own.
      return text !== '' && (isTooLong || !isHttpUrl(text)) && 'urlInvalid';
    case 'reply_note':
      return isTooLong && 'replyNoteTooLong';
    case 'default_country':
      return text !== '' && !isCountryCode(text) && 'countryInvalid';
    default:
      return false;
  }
}
