/*
 * Holds the English and then the German text for each refused address; intakeSettingsFieldError
 * builds these keys from the field's name and "_invalid", so both must agree.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  surveys: {
    intake: {
      errors: {
        link: {
          privacy_url_invalid: [
            'The address of the privacy policy is not valid.',
            'Die Adresse der Datenschutzerklärung ist ungültig.',
          ],
          imprint_url_invalid: [
            'The address of the legal notice is not valid.',
            'Die Adresse des Impressums ist ungültig.',
          ],
        },
      },
    },
  },
} satisfies Words;
