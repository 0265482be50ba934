/*
 * Holds the English and German wording for ready-made programmes and for the entry to the
 * programme studio. An entry is a pair with English first and German second, so swapping the two
 * would show the wrong language. The nested keys form the path by which a text is looked up, for
 * example programs.status.failed for "Refused".
 */
import type { Words } from '@/i18n/catalogue';

/**
 * With satisfies, the object is checked against Words and still keeps its own exact keys. A
 * placeholder such as {{days}} has to be spelled alike in both languages, because it is filled in
 * by name.
 */
export const words = {
  programs: {
    title: ['Ready-made programmes', 'Fertige Programme'],
    noContract: ['A programme needs a contract.', 'Ein Programm braucht einen Vertrag.'],
    choose: ['Choose', 'Auswählen'],
    adopt: ['Adopt programme', 'Programm übernehmen'],
    start_date: ['First day', 'Erster Tag'],
    race_date: ['Race day', 'Wettkampftag'],
    dateRequired: ['Enter a date.', 'Gib ein Datum ein.'],
    assignedBefore: ['Assigned before, from {{days}}', 'Schon einmal zugewiesen, ab {{days}}'],
    raceInPast: ['This day has passed.', 'Dieser Tag ist vorbei.'],
    edit: ['Edit', 'Bearbeiten'],
    closeEditor: ['Close the plan', 'Plan schließen'],
    missing: ['Deleted or on its way', 'Gelöscht oder noch unterwegs'],
    missingPhase: [
      'This phase was deleted or is yet to arrive',
      'Diese Phase wurde gelöscht oder ist noch unterwegs',
    ],
    missingPlan: [
      'This plan was deleted or is yet to arrive',
      'Dieser Plan wurde gelöscht oder ist noch unterwegs',
    ],
    discardTitle: ['Discard the programme?', 'Programm verwerfen?'],
    discardMessage: [
      'The server has refused it. It is removed from this device, with everything changed in it.',
      'Der Server hat es abgelehnt. Es wird mit allen Änderungen daran von diesem Gerät entfernt.',
    ],
    status: {
      pending: ['Waiting to be sent', 'Wartet auf Übertragung'],
      acknowledged: ['Confirmed', 'Bestätigt'],
      failed: ['Refused', 'Abgelehnt'],
    },
  },
  programStudio: {
    clientEntry: ['Open programme studio', 'Programmstudio öffnen'],
  },
} satisfies Words;
