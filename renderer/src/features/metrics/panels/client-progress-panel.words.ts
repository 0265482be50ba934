/*
 * Supplies the English and German texts for a client's progress, from the tab names over consent
 * and focus to the entry form. Each leaf is a pair with English first and German second, and the
 * nesting spells the key: `history` under `tabs` is read as `clients.progress.tabs.history`. The
 * tab keys have to match the values from which the panel builds its keys. The panel's test looks
 * for German wording, such as a part of `closedByDevice`, so a change of text can break it.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Placeholders are filled by name and must be the same in both languages. `heldBy` names the
 * metric that occupies a rank, `heldByOther` does without the name: with `rank` 1 and `metric`
 * "Weight", the first reads "Focus 1 is held by Weight." `noConsentHint` and `withdrawnHint`
 * differ in reach and can't stand in for each other: without consent only device readings are
 * withheld, after a withdrawal none of the values are seen. With `min` 1 and `max` 10,
 * `outsideScale` reads "Enter a value from 1 to 10". The example in `needsNumber` has a decimal
 * comma in English too.
 */
export const words = {
  clients: {
    progress: {
      tabs: {
        configuration: ['Configuration', 'Konfiguration'],
        history: ['History', 'Verlauf'],
      },
      noMetrics: ['The company has no metrics yet', 'Das Unternehmen hat noch keine Messwerte'],
      noMetricsHint: [
        'What clients can track, such as their weight, will appear here.',
        'Hier steht, was Klienten erfassen können, etwa ihr Gewicht.',
      ],
      track: ['Track', 'Erfassen'],
      view: ['View', 'Ansehen'],
      log: ['Log', 'Eintragen'],
      hints: {
        track: [
          'The metric is tracked for this client',
          'Der Messwert wird für diesen Klienten erfasst',
        ],
        view: ['The client may see it', 'Der Klient darf ihn sehen'],
        log: ['The client may log it', 'Der Klient darf ihn eintragen'],
      },
      unit: ['Unit: {{unit}}', 'Einheit: {{unit}}'],
      nameOnly: [
        'Only a name: it can’t hold any values',
        'Nur ein Name: Dafür lassen sich keine Werte erfassen',
      ],
      fromDevice: ['From devices', 'Von Geräten'],
      consented: ['Shared', 'Geteilt'],
      noConsent: ['No consent', 'Keine Freigabe'],
      noConsentHint: [
        'Without consent only device readings are withheld. Tracking and logging by hand remain possible.',
        'Ohne Freigabe werden nur Gerätewerte zurückgehalten. Erfassen und Eintragen von Hand bleiben möglich.',
      ],
      withdrawnHint: [
        'The client has withdrawn this consent, so you see none of these values. Tracking and logging by hand remain possible.',
        'Der Klient hat diese Freigabe widerrufen, du siehst also keinen dieser Werte. Erfassen und Eintragen von Hand bleiben möglich.',
      ],
      focus: {
        label: ['Focus', 'Fokus'],
        set: ['Make this focus {{rank}}', 'Als Fokus {{rank}} setzen'],
        clear: ['Clear focus', 'Fokus entfernen'],
        needsTracking: [
          'Only a tracked metric can be in focus',
          'Nur ein erfasster Messwert kann im Fokus stehen',
        ],
        noContract: ['The focus needs a contract', 'Der Fokus braucht einen Vertrag'],
        saving: ['Saving the focus …', 'Fokus wird gespeichert …'],
        heldBy: [
          'Focus {{rank}} is held by {{metric}}.',
          'Fokus {{rank}} ist von {{metric}} belegt.',
        ],
        heldByOther: [
          'Focus {{rank}} is held by another metric.',
          'Fokus {{rank}} ist von einem anderen Messwert belegt.',
        ],
        unchanged: ['The focus was not changed.', 'Der Fokus wurde nicht geändert.'],
        rollbackFailed: [
          'The earlier focus could not be fully restored; check the ranks.',
          'Der frühere Fokus ließ sich nicht ganz wiederherstellen; prüfe die Ränge.',
        ],
      },
      latest: ['Latest values', 'Letzte Werte'],
      noneTracked: [
        'No metric is tracked yet. Turn one on under Configuration.',
        'Noch wird kein Messwert erfasst. Schalte einen unter Konfiguration ein.',
      ],
      entries: ['Entries', 'Einträge'],
      noEntries: ['No entries yet', 'Noch keine Einträge'],
      shown: ['{{shown}} of {{total}}', '{{shown}} von {{total}}'],
      loadMore: ['Load older entries', 'Ältere Einträge laden'],
      logFor: ['Log {{metric}}', '{{metric}} eintragen'],
      closedByDevice: [
        '{{metric}}: comes from a device, so it can’t be typed',
        '{{metric}}: kommt von einem Gerät, lässt sich also nicht eintragen',
      ],
      form: {
        value: ['Value', 'Wert'],
        addsUp: [
          'Is added to what the client logs that day',
          'Kommt zu dem hinzu, was der Klient an dem Tag einträgt',
        ],
        day: ['Date', 'Datum'],
        needsMetric: ['Choose a metric', 'Wähle einen Messwert'],
        needsNumber: ['Enter a number, such as 72,5', 'Gib eine Zahl ein, etwa 72,5'],
        outsideScale: [
          'Enter a value from {{min}} to {{max}}',
          'Gib einen Wert von {{min}} bis {{max}} ein',
        ],
        negative: ['This value can’t be below zero', 'Dieser Wert kann nicht unter null liegen'],
        needsDay: ['Choose today or an earlier day', 'Wähle heute oder einen früheren Tag'],
      },
    },
  },
} satisfies Words;
