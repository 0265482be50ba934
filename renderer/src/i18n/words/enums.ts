import type { Words } from '../catalogue';

/** Labels of stored values, each under its enumeration and written exactly as stored. */
export const enums = {
  noteCategory: {
    General: ['General', 'Allgemein'],
    Health: ['Health', 'Gesundheit'],
    Session: ['Session', 'Einheit'],
    Goal: ['Goal', 'Ziel'],
    'Follow-up': ['Follow-up', 'Wiedervorlage'],
  },
  surveyStatus: {
    draft: ['Draft', 'Entwurf'],
    published: ['Published', 'Veröffentlicht'],
    archived: ['Archived', 'Archiviert'],
  },
  calendarEventStatus: {
    planned: ['Planned', 'Geplant'],
    pending: ['Pending', 'Offen'],
    completed: ['Completed', 'Erledigt'],
    partial: ['Partly done', 'Teilweise erledigt'],
    skipped: ['Skipped', 'Ausgelassen'],
    replaced: ['Replaced', 'Ersetzt'],
  },
  setType: {
    normal: ['Normal', 'Normal'],
    warmup: ['Warm-up', 'Aufwärmen'],
    amrap: ['AMRAP', 'AMRAP'],
    dropset: ['Drop set', 'Dropsatz'],
    rest_pause: ['Rest-pause', 'Rest-Pause'],
    failure: ['To failure', 'Bis zum Versagen'],
  },
  metricField: {
    weight: ['Weight', 'Gewicht'],
    reps: ['Reps', 'Wdh.'],
    rpe: ['RPE', 'RPE'],
    rest: ['Rest', 'Pause'],
    duration: ['Duration', 'Dauer'],
    distance: ['Distance', 'Distanz'],
    calories: ['Calories', 'Kalorien'],
    tempo: ['Tempo', 'Tempo'],
    pace: ['Pace', 'Pace'],
    hr_zone: ['Heart rate zone', 'Pulszone'],
  },
  activityTier: {
    route: ['Route', 'Strecke'],
    distance: ['Distance', 'Distanz'],
    time_hr: ['Time and heart rate', 'Zeit und Puls'],
  },
  alertType: {
    'health-sync-stale': ['No recent health data', 'Keine aktuellen Gesundheitsdaten'],
    'contract-ending': ['Contract ends soon', 'Vertrag endet bald'],
    'low-engagement': ['Low engagement', 'Geringe Aktivität'],
  },
  actorRole: {
    owner: ['Owner', 'Inhaber'],
    admin: ['Administrator', 'Administrator'],
    manager: ['Manager', 'Manager'],
    trainer: ['Trainer', 'Trainer'],
    client: ['Client', 'Klient'],
  },
  nutritionCategory: {
    General: ['General', 'Allgemein'],
    'Weight Loss': ['Weight loss', 'Abnehmen'],
    'Muscle Gain': ['Muscle gain', 'Muskelaufbau'],
    Keto: ['Keto', 'Keto'],
    'High Protein': ['High protein', 'Eiweißreich'],
  },
  phaseIntent: {
    strength: ['Strength', 'Kraft'],
    other: ['Other', 'Sonstiges'],
  },
} satisfies Words;
