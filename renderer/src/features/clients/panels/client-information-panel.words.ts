/*
 * Holds the wording of the information panel, its form and the heart-rate section, each leaf being
 * the English text followed by the German one. Besides the panel's own branch it fills a second
 * one, 'enums', with labels for stored choices such as gender and fitness level. The declaration
 * at the end adds the type of this table to the catalogue's interface.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * With satisfies the table is checked against Words but keeps its own exact keys, which typeof
 * words below passes on; an annotation would widen them to Words. The key 'manual' occurs twice
 * with different meanings: under thresholds it is a laboratory test, under enums.thresholdSource a
 * value the client entered. The three range texts cover a zone without a lower limit, one with
 * both limits and one without an upper limit, for example 'up to 120 bpm', '120–140 bpm' and 'from
 * 170 bpm'. In outOfRange 0 itself is excluded and the maximum is allowed.
 */
export const words = {
  clients: {
    information: {
      profileBadge: ['Client profile', 'Klientenprofil'],
      loadFailed: [
        'The profile could not be loaded: {{error}}',
        'Das Profil konnte nicht geladen werden: {{error}}',
      ],
      notFound: ['it was not found.', 'Es wurde nicht gefunden.'],
      sectionPersonal: ['Personal', 'Persönliches'],
      sectionFitness: ['Fitness', 'Fitness'],
      sectionAddress: ['Address', 'Adresse'],
      sectionEmergencyContact: ['Emergency contact', 'Notfallkontakt'],
      firstName: ['First name', 'Vorname'],
      lastName: ['Last name', 'Nachname'],
      email: ['E-mail', 'E-Mail'],
      phone: ['Phone', 'Telefon'],
      dateOfBirth: ['Date of birth', 'Geburtsdatum'],
      gender: ['Gender', 'Geschlecht'],
      height: ['Height', 'Größe'],
      weight: ['Weight', 'Gewicht'],
      fitnessLevel: ['Fitness level', 'Fitnessniveau'],
      bio: ['About', 'Über die Person'],
      street: ['Street', 'Straße'],
      city: ['City', 'Ort'],
      postalCode: ['Postcode', 'Postleitzahl'],
      state: ['State', 'Bundesland'],
      name: ['Name', 'Name'],
      relationship: ['Relationship', 'Beziehung'],
      firstNameRequired: ['Enter a first name', 'Gib einen Vornamen ein'],
      emailInvalid: ['Enter a valid e-mail address', 'Gib eine gültige E-Mail-Adresse ein'],
      dateInvalid: ['Enter a date in the past', 'Gib ein Datum in der Vergangenheit ein'],
      outOfRange: ['Above 0 and at most {{max}}', 'Über 0 und höchstens {{max}}'],
      thresholds: {
        section: ['Heart rate and pace', 'Puls und Tempo'],
        empty: ['The client has no thresholds yet.', 'Der Klient hat noch keine Schwellenwerte.'],
        hr_max: ['Maximum heart rate', 'Maximalpuls'],
        hr_rest_manual: ['Resting heart rate', 'Ruhepuls'],
        lthr: ['Threshold heart rate', 'Schwellenpuls'],
        threshold_pace_s_per_km: ['Threshold pace', 'Schwellentempo'],
        valueBpm: ['{{value}} bpm', '{{value}} bpm'],
        valuePace: ['{{value}} /km', '{{value}} /km'],
        manual: ['Laboratory test', 'Labortest'],
        karvonen: ['Heart-rate reserve (Karvonen)', 'Herzfrequenzreserve (Karvonen)'],
        zonesFrom: ['Zones: {{model}}', 'Zonen: {{model}}'],
        zonesNone: [
          'These values give no heart-rate zones.',
          'Aus diesen Werten ergeben sich keine Pulszonen.',
        ],
        zone: ['Zone {{zone}}', 'Zone {{zone}}'],
        rangeUpTo: ['up to {{upper}} bpm', 'bis {{upper}} bpm'],
        range: ['{{lower}}–{{upper}} bpm', '{{lower}}–{{upper}} bpm'],
        rangeFrom: ['from {{lower}} bpm', 'ab {{lower}} bpm'],
      },
    },
  },
  enums: {
    gender: {
      female: ['Female', 'Weiblich'],
      male: ['Male', 'Männlich'],
      other: ['Other', 'Divers'],
    },
    fitnessLevel: {
      beginner: ['Beginner', 'Einsteiger'],
      intermediate: ['Intermediate', 'Mittel'],
      advanced: ['Advanced', 'Fortgeschritten'],
    },
    thresholdSource: {
      manual: ['Entered by the client', 'Selbst eingetragen'],
      suggested_from_sessions: ['From the sessions', 'Aus den Einheiten'],
    },
  },
} satisfies Words;

/**
 * This merges into the existing interface rather than replacing it, which works because the import
 * above makes the file a module.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    /**
     * The property name has to be unique among the merged declarations, as TypeScript rejects a
     * second one of the same name with another type.
     */
    clientInformationPanel: typeof words;
  }
}
