/*
 * Holds the English and German texts for choosing metrics, grouped by the picker itself, the
 * metrics of one entry and those of one client. The groups are not strictly separate: the client's
 * section takes its reset label from `exerciseMetrics`, so a new wording there shows in both.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * English comes first in each pair, and placeholders such as `exercise` must match in both
 * languages. The `titleForExercise` texts become the accessible label when the exercise name is
 * known; the short `title` is what the toggle displays.
 */
export const words = {
  workouts: {
    metricPicker: {
      custom: ['Custom metric', 'Eigene Metrik'],
      add: ['Add', 'Hinzufügen'],
      order: ['Order of the metrics', 'Reihenfolge der Metriken'],
      moveEarlier: ['Move {{metric}} earlier', '{{metric}} nach vorn schieben'],
      refused: [
        'Choose another name: it needs a letter or digit, and must not be one of a set’s own fields.',
        'Wähle einen anderen Namen: Er braucht einen Buchstaben oder eine Ziffer und darf kein festes Feld eines Satzes sein.',
      ],
    },
    exerciseMetrics: {
      title: ['Metrics', 'Metriken'],
      titleForExercise: ['Metrics of {{exercise}}', 'Metriken für {{exercise}}'],
      toggleTooltip: ['Choose what this entry tracks', 'Festlegen, was dieser Eintrag erfasst'],
      customized: ['Customised', 'Angepasst'],
      helpDefault: [
        'This entry follows the default. A change applies to it alone.',
        'Dieser Eintrag folgt dem Standard. Eine Änderung gilt nur für ihn.',
      ],
      helpCustomized: ['This entry has metrics of its own.', 'Dieser Eintrag hat eigene Metriken.'],
      reset: ['Reset to default', 'Auf Standard zurücksetzen'],
    },
    clientMetricOverride: {
      title: ['Client’s metrics', 'Metriken des Klienten'],
      titleForExercise: [
        'Client’s metrics of {{exercise}}',
        'Metriken des Klienten für {{exercise}}',
      ],
      toggleTooltip: [
        'Choose what this client tracks for the exercise',
        'Festlegen, was dieser Klient bei der Übung erfasst',
      ],
      overridden: ['Customised', 'Angepasst'],
      loading: ['Loading the client’s metrics …', 'Metriken des Klienten werden geladen …'],
      help: [
        'Applies to this exercise in all of the client’s plans.',
        'Gilt für diese Übung in allen Plänen des Klienten.',
      ],
    },
  },
} satisfies Words;
