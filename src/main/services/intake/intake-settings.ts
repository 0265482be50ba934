/*
 * Reads and patches the intake part of the company record. Both answers go through settingsOf,
 * which puts an empty text wherever a value is missing or is not text, so callers need no check
 * for null.
 */
import { asRecord, textOrNull } from '@shared/core/guards';
import type { CompanyIntakeSettings } from '@shared/surveys/intake';
import { callEndpoint } from '../sdk/call-endpoint';

function settingsOf(company: unknown): CompanyIntakeSettings {
  const intake = asRecord(asRecord(company).intake);
  return {
    privacy_url: textOrNull(intake.privacy_url) ?? '',
    imprint_url: textOrNull(intake.imprint_url) ?? '',
    reply_note: textOrNull(intake.reply_note) ?? '',
    default_country: textOrNull(intake.default_country) ?? '',
  };
}

export const readIntakeSettings = () => callEndpoint('GET /api/v2/staff/company').then(settingsOf);

export const updateIntakeSettings = (intake: Partial<CompanyIntakeSettings>) =>
  callEndpoint('PATCH /api/v2/staff/company', { body: { intake } }).then(settingsOf);
