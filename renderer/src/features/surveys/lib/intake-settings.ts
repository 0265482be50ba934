import { asRecord } from '@shared/core/guards';
import type { CompanyIntakeSettings } from '@shared/surveys/intake';

export const EMPTY_INTAKE_SETTINGS = {
  privacy_url: '',
  imprint_url: '',
  reply_note: '',
  default_country: '',
} satisfies CompanyIntakeSettings;

export const INTAKE_SETTINGS_KEYS = Object.keys(
  EMPTY_INTAKE_SETTINGS,
) as readonly (keyof typeof EMPTY_INTAKE_SETTINGS)[];

/** Only what changed, so that a colleague's edit of another key stays. The server refuses an empty patch. */
export function changedIntakeSettings(
  stored: CompanyIntakeSettings,
  edited: CompanyIntakeSettings,
): Partial<CompanyIntakeSettings> | null {
  const changed = INTAKE_SETTINGS_KEYS.filter(
    (name) => stored[name].trim() !== edited[name].trim(),
  );
  return changed.length > 0
    ? Object.fromEntries(changed.map((name) => [name, edited[name].trim()]))
    : null;
}

/** The field that a refusal of the settings points at, if any. */
export function intakeSettingsFieldError(error: unknown) {
  const { code, details } = asRecord(error);
  const field = (['privacy_url', 'imprint_url'] as const).find(
    (name) => asRecord(details).reason === `${name}_invalid`,
  );
  if (code !== 'INTAKE_LINK_INVALID' || !field) return null;
  return { field, key: `surveys.intake.errors.link.${field}_invalid` } as const;
}
