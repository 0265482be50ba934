/*
 * Holds the messages for failed link changes and failed adoptions, each as a pair of English and
 * German. The nesting spells the keys that describeLinkError and describeAdoptError put together,
 * so already_adopted is found under surveys.intake.errors.adopt. The names are the server's
 * reasons, apart from generic and notFound, which the code chooses itself.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Renaming a key here breaks its lookup, as the key is built from the reason at run time. The
 * placeholder {{question}} must keep its name in both languages, because describeLinkError passes
 * the question's name under it. An entry such as $t(errors.emailIsStaff) makes i18next insert the
 * text of another key, so that wording is changed there and not here.
 */
export const words = {
  surveys: {
    intake: {
      errors: {
        link: {
          survey_not_template: [
            'Only templates can have a public link, not a client’s survey.',
            'Nur Vorlagen können einen öffentlichen Link haben, nicht der Fragebogen eines Klienten.',
          ],
          survey_not_published: [
            'Publish the template first.',
            'Veröffentliche zuerst die Vorlage.',
          ],
          survey_has_file_question: [
            'A public form cannot take files. Remove the question “{{question}}”.',
            'Ein öffentliches Formular nimmt keine Dateien an. Entferne die Frage „{{question}}“.',
          ],
          privacy_url_missing: [
            'A public form needs the address of your company’s privacy policy.',
            'Ein öffentliches Formular braucht die Adresse der Datenschutzerklärung deines Unternehmens.',
          ],
          link_quota: [
            'The link has reached its limit of submissions.',
            'Der Link hat seine Höchstzahl an Einsendungen erreicht.',
          ],
          access_code_length: [
            'The access code is too short or too long.',
            'Der Zugangscode ist zu kurz oder zu lang.',
          ],
          daily_cap_range: [
            'The daily limit is outside the allowed range.',
            'Das Tageslimit liegt außerhalb des erlaubten Bereichs.',
          ],
          max_submissions_range: [
            'Enter a whole number of at least 1.',
            'Gib eine ganze Zahl ab 1 ein.',
          ],
          generic: [
            'The link could not be saved. Please try again.',
            'Der Link konnte nicht gespeichert werden. Bitte versuche es erneut.',
          ],
        },
        adopt: {
          already_adopted: [
            'This submission has already been adopted.',
            'Diese Einsendung wurde schon übernommen.',
          ],
          rejected: ['This submission has been rejected.', 'Diese Einsendung wurde abgelehnt.'],
          email_is_staff: ['$t(errors.emailIsStaff)', '$t(errors.emailIsStaff)'],
          client_other_company: ['$t(errors.clientOtherCompany)', '$t(errors.clientOtherCompany)'],
          contract_not_active: [
            'The client’s contract is not active.',
            'Der Vertrag des Klienten ist nicht aktiv.',
          ],
          notFound: ['This submission no longer exists.', 'Diese Einsendung gibt es nicht mehr.'],
          generic: [
            'The submission could not be adopted. Please try again.',
            'Die Einsendung konnte nicht übernommen werden. Bitte versuche es erneut.',
          ],
        },
      },
    },
  },
} satisfies Words;
