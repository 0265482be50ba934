import { NOTE_CATEGORY_LABELS } from '@shared/clients/note-categories';
import type { ContractStatus } from '@shared/contracts/contract-status';
import type { GoalStatus } from '@shared/goals/progress';
import { PHASE_INTENT_LABELS } from '@shared/habits/phase-intents';
import type { SharingCategory } from '@shared/sdk/health-consent';
import type { Text, Words } from '@/i18n/catalogue';

/** Labels of stored enumeration values. */
export const words = {
  enums: {
    noteCategory: NOTE_CATEGORY_LABELS,
    goalStatus: {
      active: ['Active', 'Aktiv'],
      in_progress: ['In progress', 'In Arbeit'],
      not_started: ['Not started', 'Nicht begonnen'],
      paused: ['Paused', 'Pausiert'],
      completed: ['Completed', 'Erreicht'],
      abandoned: ['Abandoned', 'Abgebrochen'],
    } satisfies Record<GoalStatus, Text>,
    calendarEventStatus: {
      planned: ['Planned', 'Geplant'],
      pending: ['Pending', 'Offen'],
      completed: ['Completed', 'Erledigt'],
      partial: ['Partly done', 'Teilweise erledigt'],
      skipped: ['Skipped', 'Ausgelassen'],
      replaced: ['Replaced', 'Ersetzt'],
      frozen: ['$t(enums.habitStatus.frozen)', '$t(enums.habitStatus.frozen)'],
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
      rir: ['RIR', 'RIR'],
      rest: ['Rest', 'Pause'],
      duration: ['Duration', 'Dauer'],
      distance: ['Distance', 'Distanz'],
      calories: ['Calories', 'Kalorien'],
      tempo: ['Tempo', 'Tempo'],
      pace: ['Pace', 'Pace'],
      hr_zone: ['HR zone', 'Pulszone'],
      power: ['Power', 'Leistung'],
    },
    activityFamily: {
      run: ['Running', 'Laufen'],
      walk: ['Walking', 'Gehen'],
      cycle: ['Cycling', 'Rad'],
      swim: ['Swimming', 'Schwimmen'],
      row: ['Rowing', 'Rudern'],
      cardio: ['Cardio and classes', 'Cardio und Kurse'],
      strength: ['Strength', 'Kraft'],
      mind_body: ['Mobility and balance', 'Beweglichkeit und Balance'],
      team: ['Team sports', 'Mannschaftssport'],
      racket: ['Racket sports', 'Rückschlagsport'],
      combat: ['Combat sports', 'Kampfsport'],
      climb: ['Climbing', 'Klettern'],
      winter: ['Winter sports', 'Wintersport'],
      water: ['Water sports', 'Wassersport'],
      other: ['Other', 'Sonstiges'],
    },
    activityTier: {
      route: ['Route', 'Strecke'],
      distance: ['Distance', 'Distanz'],
      time_hr: ['Time and heart rate', 'Zeit und Puls'],
    },
    alertType: {
      'health-sync-stale': [
        'No new data from watch or phone',
        'Keine neuen Daten von Uhr oder Handy',
      ],
      'contract-ending': ['Contract ending or over', 'Vertrag bald oder schon beendet'],
      'low-engagement': ['Low engagement', 'Geringes Engagement'],
    },
    actorRole: {
      owner: ['Owner', 'Inhaber'],
      admin: ['Administrator', 'Administrator'],
      manager: ['Manager', 'Manager'],
      trainer: ['Trainer', 'Trainer'],
      client: ['Client', 'Klient'],
    },
    /** Everybody who holds the role. */
    roleHolders: {
      owner: ['Owners', 'Inhaber'],
      admin: ['Administrators', 'Administratoren'],
      manager: ['Managers', 'Manager'],
      trainer: ['Trainers', 'Trainer'],
      client: ['Clients', 'Klienten'],
    },
    nutritionCategory: {
      General: ['General', 'Allgemein'],
      'Weight Loss': ['Weight loss', 'Abnehmen'],
      'Muscle Gain': ['Muscle gain', 'Muskelaufbau'],
      Maintenance: ['Maintenance', 'Gewicht halten'],
      Performance: ['Performance', 'Leistung'],
      'Low Carb': ['Low carb', 'Kohlenhydratarm'],
      Vegetarian: ['Vegetarian', 'Vegetarisch'],
      Vegan: ['Vegan', 'Vegan'],
      Keto: ['Keto', 'Keto'],
      'High Protein': ['High protein', 'Proteinreich'],
    },
    phaseIntent: PHASE_INTENT_LABELS,
  },
  clients: {
    progress: {
      categories: {
        bodyWeight: ['Body weight', 'Körpergewicht'],
        bodyComposition: ['Body composition', 'Körperzusammensetzung'],
        measurements: ['Measurements', 'Umfänge'],
        performance: ['Performance', 'Leistung'],
        wellness: ['Well-being', 'Wohlbefinden'],
        other: ['Other', 'Sonstiges'],
        // The stored categories of a metric; the system's own are filed by consent.
        body_weight: ['Body weight', 'Körpergewicht'],
        body_composition: ['Body composition', 'Körperzusammensetzung'],
        body_measurements: ['Measurements', 'Umfänge'],
        body: ['Body', 'Körper'],
        vitals: ['Vitals', 'Vitalwerte'],
        activity: ['Activity', 'Aktivität'],
        nutrition: ['Nutrition', 'Ernährung'],
        sleep: ['Sleep', 'Schlaf'],
        reproductive: ['Reproductive health', 'Reproduktive Gesundheit'],
        blood_markers: ['Blood markers', 'Blutwerte'],
      } satisfies Words & Record<SharingCategory, Text>,
    },
    calendar: {
      category: {
        workout: ['Workout', 'Training'],
        nutrition: ['Nutrition', 'Ernährung'],
        supplement: ['Supplement', 'Supplement'],
        survey: ['Check-in', 'Check-in'],
        habit: ['Habit', 'Gewohnheit'],
        metric: ['Metric', 'Messwert'],
        phase: ['Phase', 'Phase'],
        note: ['Note', 'Notiz'],
        override: ['Day exception', 'Tagesausnahme'],
      },
    },
  },
  contracts: {
    status: {
      active: ['Active', 'Aktiv'],
      pending: ['Pending', 'In Vorbereitung'],
      inactive: ['Inactive', 'Inaktiv'],
      terminated: ['Terminated', 'Beendet'],
      archived: ['Archived', 'Archiviert'],
      paused: ['Paused', 'Pausiert'],
    } satisfies Record<ContractStatus, Text>,
  },
  surveys: {
    type: {
      onboarding: ['Onboarding', 'Onboarding'],
      progress: ['Progress', 'Fortschritt'],
      satisfaction: ['Satisfaction', 'Zufriedenheit'],
      custom: ['Custom', 'Individuell'],
    },
    builder: {
      /** Kinds of questions, then those of blocks that only show something. */
      toolbox: {
        text: ['Short text', 'Kurzer Text'],
        textarea: ['Long text', 'Langer Text'],
        richtext: ['Formatted text', 'Formatierter Text'],
        email: ['E-mail', 'E-Mail'],
        url: ['Web address', 'Webadresse'],
        number: ['Number', 'Zahl'],
        date: ['Date', 'Datum'],
        radio: ['Single choice', 'Einfachauswahl'],
        dropdown: ['Drop-down list', 'Auswahlliste'],
        autocomplete: ['Searchable list', 'Durchsuchbare Liste'],
        checkbox: ['Multiple choice', 'Mehrfachauswahl'],
        rating: ['Rating', 'Bewertung'],
        slider: ['Slider', 'Schieberegler'],
        switch: ['Yes or no', 'Ja oder nein'],
        file: ['File upload', 'Datei-Upload'],
        html: ['Static text', 'Fester Text'],
        content_text: ['Text block', 'Textblock'],
        content_image: ['Image', 'Bild'],
        content_video: ['Video', 'Video'],
        content_pdf: ['PDF', 'PDF'],
      },
    },
  },
  workouts: {
    session: {
      /** Of sessions, and of the exercises and sets in them. */
      status: {
        planned: ['Planned', 'Geplant'],
        // Two stored values for an exercise or set that nobody has touched.
        pending: ['Pending', 'Offen'],
        not_started: ['Pending', 'Offen'],
        in_progress: ['In progress', 'Läuft'],
        completed: ['Completed', 'Erledigt'],
        not_done: ['Not done', 'Nicht gemacht'],
        skipped: ['Skipped', 'Ausgelassen'],
        failed: ['Failed', 'Nicht geschafft'],
        abandoned: ['Abandoned', 'Abgebrochen'],
        cancelled: ['Cancelled', 'Abgesagt'],
      },
    },
  },
} satisfies Words;
