/*
 * Holds the wording of the client analytics panel and its sections, in English and German, and
 * adds its type to the catalogue's list of word files. Each leaf is a pair with English first. The
 * panel looks texts up below "analytics.clientPanel", so its key "sections.workout" ends at the
 * pair for "Workouts" here. The values in double braces come from the call, and the plural endings
 * are resolved from the count, so a caller names a key without its ending.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in "_one" and "_other" are the plural forms that i18next picks by "count". For
 * "contractEnds", a count of 1 gives "Vertrag endet in 1 Tag" and a count of 3 gives "Vertrag
 * endet in 3 Tagen". The English halves of that pair are alike, but both forms are needed for
 * German. A key without an ending, such as "activeRisks", serves for any count: 2 gives "Active
 * risks (2)". Placeholders go by name, so "bandRange" with a lower of 52 and an upper of 61 reads
 * "Usual range: 52 to 61". Renaming a placeholder means changing both languages and the caller.
 */
export const words = {
  analytics: {
    clientPanel: {
      openPage: ['Open full page', 'Ganze Seite öffnen'],
      sections: {
        surveyMetrics: ['Survey metrics', 'Werte aus Fragebögen'],
        goalBridge: ['Goals against measurements', 'Ziele und Messwerte'],
        workout: ['Workouts', 'Training'],
        progress: ['Progress', 'Fortschritt'],
        goals: ['Goals', 'Ziele'],
        nutrition: ['Nutrition and supplements', 'Ernährung und Supplemente'],
        communication: ['Communication', 'Kommunikation'],
        risks: ['Risks', 'Risiken'],
        longevity: ['Longevity', 'Langzeitwerte'],
        graphs: ['Analyses', 'Analysen'],
        export: ['PDF report', 'PDF-Bericht'],
      },
      nextActions: {
        allGood: ['Nothing stands out', 'Nichts Auffälliges'],
        noWorkoutDays: ['No workout in {{count}} days', 'Seit {{count}} Tagen kein Training'],
        lastWorkoutAgo: ['Last workout {{count}}d ago', 'Letztes Training vor {{count}} Tagen'],
        noCheckInDays: ['No measurement in {{count}} days', 'Seit {{count}} Tagen keine Messung'],
        sinceLastCheckIn: [
          '{{count}}d since last measurement',
          'Letzte Messung vor {{count}} Tagen',
        ],
        noChatDays: [
          'No chat with you in {{count}} days',
          'Seit {{count}} Tagen kein Chat mit dir',
        ],
        sinceLastMessage: [
          '{{count}}d since last chat with you',
          'Letzter Chat mit dir vor {{count}} Tagen',
        ],
        noNotesDays: ['No notes in {{count}} days', 'Seit {{count}} Tagen keine Notiz'],
        contractEnds_one: ['Contract ends in {{count}}d', 'Vertrag endet in {{count}} Tag'],
        contractEnds_other: ['Contract ends in {{count}}d', 'Vertrag endet in {{count}} Tagen'],
        contractRenews_one: [
          'Contract renews in {{count}}d',
          'Vertragsverlängerung in {{count}} Tag',
        ],
        contractRenews_other: [
          'Contract renews in {{count}}d',
          'Vertragsverlängerung in {{count}} Tagen',
        ],
      },
      adherence: {
        noActivePlans: [
          'No active plan to measure completion against.',
          'Kein aktiver Plan, an dem sich die Abschlussquote messen lässt.',
        ],
        nutrition: ['Food diary', 'Ernährungstagebuch'],
        supplements: ['Supplements', 'Supplemente'],
      },
      shared: {
        avgWeek: ['Avg. per week', 'Ø pro Woche'],
        totalPlans: ['Total plans', 'Pläne gesamt'],
        adherence: ['Adherence, 90 days', 'Plantreue, 90 Tage'],
      },
      overview: {
        volumePerSession: ['Volume per session', 'Volumen pro Einheit'],
        thisWeek: ['This week', 'Diese Woche'],
        trained: ['Trained', 'Trainiert'],
        notTrained: ['No workout', 'Kein Training'],
        mood: ['Mood', 'Stimmung'],
        readings_one: ['{{count}} reading', '{{count}} Messung'],
        readings_other: ['{{count}} readings', '{{count}} Messungen'],
      },
      workout: {
        totalSessions: ['Sessions, 90 days', 'Einheiten, 90 Tage'],
        last30d: ['Last 30 days', 'Letzte 30 Tage'],
        recentPRs: ['Exercise records, 30 days ({{count}})', 'Übungsrekorde, 30 Tage ({{count}})'],
        avgDuration: ['Avg. duration', 'Ø Dauer'],
        restDays: ['Rest between sessions', 'Pause zwischen Einheiten'],
        machineRecords: ['Records on machines', 'Rekorde an Geräten'],
        machineUnknown: ['Unknown machine', 'Unbekanntes Gerät'],
        machineRecordsLess: ['Show fewer', 'Weniger anzeigen'],
        machineRecordsAll_one: ['Show {{count}} record', '{{count}} Rekord anzeigen'],
        machineRecordsAll_other: ['Show all {{count}} records', 'Alle {{count}} Rekorde anzeigen'],
      },
      progress: {
        metrics: ['Metrics', 'Messwerte'],
        entries: ['Entries, 90 days', 'Einträge, 90 Tage'],
        streak: ['Streak', 'Serie'],
        byCategory: ['By category', 'Nach Kategorie'],
        shares: [
          '{{improving}} rising, {{stable}} stable, {{declining}} falling',
          '{{improving}} steigend, {{stable}} stabil, {{declining}} fallend',
        ],
        metricsCount_one: ['{{count}} metric', '{{count}} Messwert'],
        metricsCount_other: ['{{count}} metrics', '{{count}} Messwerte'],
        category: {
          bodyWeight: ['Body weight', 'Körpergewicht'],
          bodyComposition: ['Body composition', 'Körperzusammensetzung'],
          measurements: ['Measurements', 'Umfänge'],
          performance: ['Performance', 'Leistung'],
          wellness: ['Well-being', 'Wohlbefinden'],
        },
      },
      nutrition: {
        nutrition: ['Nutrition', 'Ernährung'],
        activePlans: ['Active plans', 'Aktive Pläne'],
        daysWithPlan: ['Days with a plan', 'Tage mit Plan'],
        daysLogged: [
          'Logged on days with a plan, 90 days',
          'Eingetragen an Tagen mit Plan, 90 Tage',
        ],
        supplements: ['Supplements', 'Supplemente'],
        active: ['Active', 'Aktiv'],
        categories: ['Categories', 'Kategorien'],
      },
      communication: {
        notes30d: ['Notes, 30 days', 'Notizen, 30 Tage'],
        messages30d: ['Messages with you, 30 days', 'Nachrichten mit dir, 30 Tage'],
        responsiveness: ['Response rate', 'Antwortquote'],
        avgResponse: ['Your response time', 'Deine Antwortzeit'],
        noNotesInDays: [
          'The last note is {{count}} days old.',
          'Die letzte Notiz ist {{count}} Tage alt.',
        ],
        loadingNotes: ['Loading notes …', 'Notizen werden geladen …'],
        noNotesYet: ['No notes yet.', 'Noch keine Notizen.'],
        latestNotes: ['Latest notes', 'Letzte Notizen'],
        pinned: ['Pinned', 'Angeheftet'],
        latestFromClient: ['Latest from the client', 'Zuletzt vom Klienten'],
        edited: ['edited', 'bearbeitet'],
        media: ['media', 'Anhang'],
        emptyMessage: ['Empty message', 'Leere Nachricht'],
      },
      risks: {
        activeRisks: ['Active risks ({{count}})', 'Aktuelle Risiken ({{count}})'],
        none: ['No threshold has been crossed.', 'Kein Schwellenwert wurde überschritten.'],
      },
      longevity: {
        basis: [
          'The mean of the last 30 days against the 30 before.',
          'Das Mittel der letzten 30 Tage im Vergleich zu den 30 davor.',
        ],
        category: {
          heart: ['Heart and circulation', 'Herz und Kreislauf'],
          sleep: ['Sleep', 'Schlaf'],
          activity: ['Activity', 'Aktivität'],
          vitals: ['Vitals', 'Vitalwerte'],
        },
        bandWithheld: ['Not shared', 'Nicht freigegeben'],
        bandCalibrating_one: ['Range in {{count}} day', 'Bereich in {{count}} Tag'],
        bandCalibrating_other: ['Range in {{count}} days', 'Bereich in {{count}} Tagen'],
        bandRange: [
          'Usual range: {{lower}} to {{upper}}',
          'Gewohnter Bereich: {{lower}} bis {{upper}}',
        ],
        band: {
          above: ['Latest: high', 'Zuletzt: hoch'],
          inside: ['Latest: as usual', 'Zuletzt: wie gewohnt'],
          below: ['Latest: low', 'Zuletzt: niedrig'],
        },
      },
      export: {
        workoutPerformance: ['Workout performance', 'Trainingsleistung'],
        nutritionCompliance: ['Nutrition', 'Ernährung'],
        supplementCompliance: ['Supplements', 'Supplemente'],
        progressMetrics: ['Measurements', 'Messwerte'],
        goals: ['Goals', 'Ziele'],
        communication: ['Communication', 'Kommunikation'],
        downloadPdf: ['Save PDF', 'PDF speichern'],
        generating: ['Generating …', 'Wird erstellt …'],
      },
    },
  },
} satisfies Words;

/**
 * This block exists for the compiler alone and leaves nothing at run time. It extends the
 * catalogue module in place of declaring a new one, which TypeScript does only because this file
 * is itself a module, through its import and export. The path has to be the one by which the
 * catalogue is found, or there is no module to extend.
 */
declare module '@/i18n/catalogue' {
  // Interfaces of the same name merge, so each declaration of WordFiles adds its properties to the
  // others. A property name must therefore belong to one word file: declaring it again with a
  // different type is a compile error.
  interface WordFiles {
    /**
     * The type is taken from the object itself, so a text added or removed above changes it
     * without an edit here. That works because "satisfies" left the keys of "words" exact. With
     * the object annotated as Words, this entry would say nothing about which keys exist.
     */
    clientAnalyticsPanel: typeof words;
  }
}
