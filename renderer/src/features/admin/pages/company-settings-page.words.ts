/*
 * Holds the English and German wording of the company settings: sections, fields, errors and the
 * template for the clients' home screen. The page builds many of its keys from field and section
 * names at run time, so a search for the full key does not find every use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The names under `fields` must equal the form's field names: FormControl looks up address_city as
 * admin.companySettings.fields.address_city and would find no label under any other name.
 * `sections` works the same way for general, address and legal, while intake is asked for by its
 * full key. `noCountry` needs an entry for each field shown as a country list, at present
 * address_country and default_country. A new field therefore needs its label here, and a new
 * country field an entry in both places. {{field}} and {{max}} are filled in by the caller and
 * must be spelled alike in both languages.
 */
export const words = {
  admin: {
    companySettings: {
      subtitle: [
        'Who you are, and what your clients see first',
        'Wer dein Unternehmen ist und was deine Klienten zuerst sehen',
      ],
      sections: {
        general: ['Company', 'Unternehmen'],
        address: ['Address', 'Adresse'],
        legal: ['Owner and registration', 'Inhaber und Registerangaben'],
        intake: ['Public intake form', 'Öffentliche Anamnese'],
      },
      fields: {
        name: ['Name', 'Name'],
        company_type: ['Legal form', 'Rechtsform'],
        email: ['E-mail address', 'E-Mail-Adresse'],
        phone: ['Phone', 'Telefon'],
        website: ['Website', 'Website'],
        logo_url: ['Address of the logo', 'Adresse des Logos'],
        address_street: ['Street', 'Straße'],
        address_postal_code: ['Postcode', 'Postleitzahl'],
        address_city: ['City', 'Ort'],
        address_state: ['State', 'Bundesland'],
        address_country: ['Country', 'Land'],
        owner_first_name: ['Owner’s first name', 'Vorname des Inhabers'],
        owner_last_name: ['Owner’s last name', 'Nachname des Inhabers'],
        company_registration_number: ['Registration number', 'Registernummer'],
        tax_number: ['Tax number', 'Steuernummer'],
        vat_number: ['VAT number', 'USt-IdNr.'],
        privacy_url: ['Address of the privacy policy', 'Adresse der Datenschutzerklärung'],
        imprint_url: ['Address of the legal notice', 'Adresse des Impressums'],
        reply_note: ['Note shown after submitting', 'Hinweis nach dem Absenden'],
        default_country: [
          'Country of phone numbers without a country code',
          'Land für Telefonnummern ohne Landesvorwahl',
        ],
      },
      noCountry: {
        address_country: ['Not given', 'Keine Angabe'],
        default_country: ['As in the company’s address', 'Wie in der Anschrift'],
      },
      checkField: ['Check “{{field}}” before saving.', 'Prüfe „{{field}}“ vor dem Speichern.'],
      errors: {
        nameRequired: ['Enter the company’s name.', 'Gib den Namen des Unternehmens ein.'],
        emailRequired: ['Enter an e-mail address.', 'Gib eine E-Mail-Adresse ein.'],
        emailInvalid: [
          'This is not a valid e-mail address.',
          'Das ist keine gültige E-Mail-Adresse.',
        ],
        urlInvalid: [
          'Enter a full address, beginning with https://.',
          'Gib eine vollständige Adresse mit https:// ein.',
        ],
        replyNoteTooLong: ['At most {{max}} characters.', 'Höchstens {{max}} Zeichen.'],
        countryInvalid: ['Choose a country from the list.', 'Wähle ein Land aus der Liste.'],
      },
      dashboardTemplate: {
        title: ['Template for the clients’ home screen', 'Vorlage für die Startseite der Klienten'],
        explainer: [
          'Which cards the Today tab shows, and in which order.',
          'Welche Karten der Heute-Tab zeigt und in welcher Reihenfolge.',
        ],
        none: ['No template is saved yet.', 'Noch ist keine Vorlage gespeichert.'],
        clear: ['Remove template', 'Vorlage entfernen'],
        cleared: ['Template removed', 'Vorlage entfernt'],
        apply: ['Apply', 'Anwenden'],
        applyHint: [
          'Applying replaces the cards of every active client with the saved template.',
          'Anwenden ersetzt die Karten aller aktiven Klienten durch die gespeicherte Vorlage.',
        ],
      },
    },
  },
} satisfies Words;
