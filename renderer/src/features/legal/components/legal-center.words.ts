/*
 * Holds the English and German wording of the legal section: the documents, the health
 * permissions, the questions before a withdrawal and the history of receipts. Each entry is a pair
 * with English first and German second. The tests of the legal centre find buttons and messages by
 * the English text, so a change of wording there has to be made in both places.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Several keys are put together at run time, so a search for the full key does not find their use.
 * The view names give "personal" and "company", a requirement's status gives "status.pending" and
 * its siblings, and the steps of a withdrawal give "localWithdrawal" and "erasurePending".
 * Renaming one of these means changing the value it is built from. "unavailable" exists twice: at
 * the top for a status that could not be loaded or is empty, and under "status" for one
 * requirement without a document. "withdrawContract" appears both in the question and below an
 * opened permission, so it has to read well in either place.
 */
export const words = {
  legal: {
    title: ['Legal documents', 'Rechtstexte'],
    personal: ['For me', 'Für mich'],
    company: ['For the company', 'Für das Unternehmen'],
    unavailable: [
      'The legal documents are not available right now.',
      'Die Rechtstexte sind gerade nicht verfügbar.',
    ],
    status: {
      pending: ['Not accepted yet', 'Noch nicht angenommen'],
      accepted: ['Accepted', 'Angenommen'],
      withdrawn: ['Withdrawn', 'Widerrufen'],
      unavailable: ['Not available yet', 'Noch nicht verfügbar'],
    },
    kinds: {
      avv: ['Data processing agreement', 'Auftragsverarbeitungsvertrag'],
      privacy: ['Privacy notice', 'Datenschutzhinweise'],
      terms: ['Terms of use', 'Nutzungsbedingungen'],
    },
    privacyHint: [
      'For your information; there is nothing to accept',
      'Zu deiner Information; hier ist nichts anzunehmen',
    ],
    read: ['Read', 'Lesen'],
    name: ['Your full name', 'Dein vollständiger Name'],
    authority: [
      'I am authorised to act for the company',
      'Ich bin berechtigt, für das Unternehmen zu handeln',
    ],
    accept: ['Accept', 'Annehmen'],
    consent: ['Give consent', 'Einwilligen'],
    withdraw: ['Withdraw', 'Widerrufen'],
    conflict: [
      'The document has been replaced by a newer version. Read it before you decide.',
      'Das Dokument wurde durch eine neuere Fassung ersetzt. Lies sie, bevor du entscheidest.',
    ],
    permissions: ['Health data permissions', 'Freigaben für Gesundheitsdaten'],
    otherPermissions: ['Permissions not in use', 'Nicht genutzte Freigaben'],
    localWithdrawal: [
      'Withdrawn on this computer; the server has yet to confirm',
      'Auf diesem Computer widerrufen; die Bestätigung des Servers steht aus',
    ],
    erasurePending: ['The data is being erased', 'Die Daten werden gelöscht'],
    withdrawQuestion: ['Withdraw “{{label}}”?', '„{{label}}“ widerrufen?'],
    withdrawContract: [
      'Withdrawing erases the data that this permission covers. It does not end any contract.',
      'Ein Widerruf löscht die Daten, für die diese Freigabe gilt. Er beendet keinen Vertrag.',
    ],
    history: ['Evidence', 'Nachweise'],
    noHistory: [
      'Whatever is accepted will be listed here.',
      'Was angenommen wird, steht später hier.',
    ],
    acceptedAt: ['Accepted {{date}}', 'Angenommen {{date}}'],
    withdrawnAt: ['Withdrawn {{date}}', 'Widerrufen {{date}}'],
    download: ['Save record', 'Nachweis speichern'],
    showMore: ['Show more', 'Mehr anzeigen'],
    scopes: {
      body: ['Body measurements', 'Körpermaße'],
      vitals: ['Vitals', 'Vitalwerte'],
      activity: ['Training and activity', 'Training und Aktivität'],
      nutrition: ['Nutrition', 'Ernährung'],
      sleep: ['Sleep', 'Schlaf'],
      reproductive: ['Cycle and reproductive health', 'Zyklus und reproduktive Gesundheit'],
      blood_markers: ['Blood markers', 'Blutwerte'],
      wellness: ['Well-being', 'Wohlbefinden'],
      media_body: ['Body photos', 'Körperfotos'],
      media_nutrition: ['Meal photos', 'Essensfotos'],
      media_activity: ['Training photos and videos', 'Trainingsfotos und -videos'],
      analysis_meal_photo: ['Analysis of meal photos', 'Analyse von Essensfotos'],
      import_apple_health: ['Import from Apple Health', 'Import aus Apple Health'],
      import_health_connect: ['Import from Health Connect', 'Import aus Health Connect'],
      import_device: ['Import from a device', 'Import von einem Gerät'],
    },
  },
} satisfies Words;
