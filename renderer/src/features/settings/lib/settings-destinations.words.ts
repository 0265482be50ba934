/*
 * Holds the texts of the settings navigation, each as a pair of English and German, together with
 * the words that the search knows beyond them. settings-destinations.ts uses this object in two
 * ways: it builds text keys for t from the names of sections, pages and groups, and it reads the
 * keywords directly. Its type of permitted names comes from the keys under descriptions, which is
 * possible because `satisfies` checks the object without widening its keys.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A new section needs a description, keywords under the same name and, unless it is 'ai', a title
 * under sidebar. The placeholders title and group are filled in by settingsDestinationPath and
 * must be spelled alike in both languages. Titles, descriptions and paths are searched as well, so
 * rewording them changes what is found: "einladen" in a text that trainers can see would break the
 * test that expects no result. Keywords add what those texts lack, and a query may mix the
 * languages: "Email ändern" finds the profile through "e-mail" in the English entry and "ändern"
 * in the German one.
 */
export const words = {
  settings: {
    sidebar: {
      profile: ['Profile and account', 'Profil und Konto'],
      notifications: ['Notifications', 'Benachrichtigungen'],
      language: ['Language and units', 'Sprache und Einheiten'],
      appearance: ['Appearance', 'Darstellung'],
      keyboard: ['Keyboard shortcuts', 'Tastenkürzel'],
      sync: ['Synchronisation', 'Synchronisierung'],
      about: ['About', 'Über die App'],
      rules: ['Notification rules', 'Benachrichtigungsregeln'],
      'alert-rules': ['Alert rules', 'Hinweisregeln'],
      'custom-fields': ['Custom fields', 'Eigene Felder'],
      features: ['Features', 'Funktionen'],
    },
    navigation: {
      title: ['Settings', 'Optionen'],
      subtitle: [
        'Your account, this application and your company',
        'Dein Konto, diese App und deine Firma',
      ],
      overview: ['Overview', 'Übersicht'],
      searchPlaceholder: ['Search settings', 'Optionen durchsuchen'],
      noResults: ['No setting matches your search.', 'Keine Option passt zu deiner Suche.'],
      readOnly: ['Read-only', 'Nur lesbar'],
      companyLink: ['Open the company area', 'Firma öffnen'],
      clientPath: ['Clients › Choose a client', 'Klienten › Klient auswählen'],
      companyPath: ['Company › {{title}}', 'Firma › {{title}}'],
      targetPath: ['Settings › {{group}}', 'Optionen › {{group}}'],
      groups: {
        personal: ['Personal', 'Persönlich'],
        app: ['Application', 'App'],
        coaching: ['Coaching', 'Betreuung'],
        company: ['Company', 'Firma'],
      },
      descriptions: {
        profile: [
          'Name, picture, password and your account',
          'Name, Bild, Passwort und dein Konto',
        ],
        notifications: ['What you are told about, and when', 'Worüber du wann informiert wirst'],
        language: [
          'Language, units, time zone and food market',
          'Sprache, Einheiten, Zeitzone und Lebensmittelmarkt',
        ],
        appearance: ['Dark, light or like the system', 'Dunkel, hell oder wie das System'],
        keyboard: ['The most important shortcuts', 'Die wichtigsten Kürzel'],
        sync: [
          'The state of your data on this computer',
          'Der Stand deiner Daten auf diesem Computer',
        ],
        about: ['Version, updates and usage data', 'Version, Updates und Nutzungsdaten'],
        ai: [
          'Connect an assistant and decide what it sees',
          'Assistenten verbinden und festlegen, was sie sehen',
        ],
        rules: [
          'Which events raise a notification',
          'Welche Ereignisse eine Benachrichtigung auslösen',
        ],
        'alert-rules': [
          'When you are notified about a client',
          'Wann du über einen Klienten benachrichtigt wirst',
        ],
        'custom-fields': [
          'Further fields for clients and contracts',
          'Weitere Felder für Klienten und Verträge',
        ],
        features: [
          'What is switched on for the whole company',
          'Was für die ganze Firma eingeschaltet ist',
        ],
        'admin-company': ['Name, address and the intake form', 'Name, Anschrift und Anamnese'],
        'admin-members': [
          'Who is in the company, and who coaches whom',
          'Wer dazugehört und wer wen betreut',
        ],
        'admin-invitations': ['Invite clients and colleagues', 'Klienten und Kollegen einladen'],
        'admin-privacy': [
          'Client contacts and legal documents',
          'Klientenkontakte und Rechtstexte',
        ],
      },
      /** Searched in both languages, whichever is shown. */
      keywords: {
        profile: ['avatar photo e-mail change delete sign out', 'Foto ändern löschen abmelden'],
        notifications: ['push sound quiet hours', 'Ton Ruhezeiten'],
        language: ['english metric imperial kg lb timezone', 'Deutsch metrisch Pfund'],
        appearance: ['theme colour color mode', 'Design Farbe Modus'],
        keyboard: ['keys hotkeys', 'Tastatur'],
        sync: ['offline connection diagnosis', 'Verbindung Diagnose'],
        about: ['telemetry statistics', 'Aktualisierung Statistik'],
        ai: ['AI MCP chat', 'KI Freigabe'],
        rules: ['automation', 'Automatisierung'],
        'alert-rules': ['threshold warning', 'Schwelle Hinweis'],
        'custom-fields': ['attributes', 'Zusatzfelder Merkmale'],
        features: ['cycle tracking', 'Zyklus'],
        'admin-company': ['tax VAT logo imprint', 'Steuer Impressum Firma'],
        'admin-members': ['team roles trainer manager', 'Rollen Mitarbeiter'],
        'admin-invitations': ['code add', 'hinzufügen'],
        'admin-privacy': ['GDPR agreement terms', 'DSGVO AVV AGB'],
      },
    },
  },
} satisfies Words;
