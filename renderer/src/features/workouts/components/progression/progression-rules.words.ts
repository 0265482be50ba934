/*
 * Holds the texts of the progression rule views, each as a pair with English first and German
 * second. They nest under `workouts.progressionRules`, the path that the components pass to `t`.
 * Some keys are used by their full path, while others are reached by a path put together at run
 * time from a rule's type or a config key, so a text search for the full path can miss a use. The
 * block at the end adds the type of this object to the catalogue's `WordFiles`, which ties the
 * keys written here to the types of that module.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the object against `Words` without widening it, so `typeof words` keeps the
 * exact keys. Names in double braces are filled from the options given to `t` and must match in
 * both languages: `summaryRepRange` with min 8 and max 12 gives “8–12 reps”. For keys ending in
 * `_one` and `_other`, callers leave the ending out and i18next picks it from `count`:
 * `summaryEveryWeeks` gives “every week” for 1 and “every 4 weeks” for 4. The keys under
 * `ruleType` and `config` must equal the rule types and config keys, because the components build
 * paths from them.
 */
export const words = {
  workouts: {
    progressionRules: {
      title: ['Progression rules', 'Progressionsregeln'],
      templateHelp: [
        'Copied into the plan on assignment',
        'Werden beim Zuweisen in den Plan kopiert',
      ],
      planHelp: [
        'Evaluated after each of the client’s sessions',
        'Werden nach jeder Einheit des Klienten ausgewertet',
      ],
      noneConfigured: ['No rule applies to this exercise.', 'Für diese Übung gilt keine Regel.'],
      addRule: ['Add rule', 'Regel hinzufügen'],
      saveRule: ['Save rule', 'Regel speichern'],
      template: ['Start from', 'Vorlage'],
      type: ['Type', 'Art'],
      applyMode: ['Apply', 'Anwenden'],
      notes: ['Note', 'Notiz'],
      allExercises: ['For all exercises', 'Für alle Übungen'],
      rangeReversed: ['Below the minimum', 'Unter dem Minimum'],
      ruleType: {
        linear: ['Linear', 'Linear'],
        double_progressive: ['Double progression', 'Doppelte Progression'],
        periodized: ['Periodised', 'Periodisiert'],
        rpe: ['RPE', 'RPE'],
        custom: ['Custom', 'Individuell'],
      },
      config: {
        weightIncrementKg: ['Weight step (kg)', 'Gewichtsschritt (kg)'],
        repTarget: ['Target reps', 'Ziel-Wdh.'],
        setTarget: ['Target sets', 'Ziel-Sätze'],
        minReps: ['Minimum reps', 'Min. Wdh.'],
        maxReps: ['Maximum reps', 'Max. Wdh.'],
        deloadPercent: ['Deload (%)', 'Deload (%)'],
        deloadFrequencyWeeks: ['Deload every (weeks)', 'Deload alle (Wochen)'],
        rpeTarget: ['Target RPE', 'Ziel-RPE'],
        percentStep: ['Step (%)', 'Schritt (%)'],
        deloadTriggerFailures: ['Failures until deload', 'Fehlversuche bis Deload'],
        roundingKg: ['Plate increment (kg)', 'Scheibenschritt (kg)'],
        maxIncreasePerStepKg: ['Largest step (kg)', 'Größter Schritt (kg)'],
      },
      auto: ['Automatic', 'Automatisch'],
      review: ['Review', 'Nach Prüfung'],
      enableRule: ['Enable rule', 'Regel einschalten'],
      disableRule: ['Disable rule', 'Regel ausschalten'],
      deleteRule: ['Delete rule', 'Regel löschen'],
      deleteRuleTitle: ['Delete rule', 'Regel löschen'],
      deleteRuleMessage: ['“{{name}}” will be deleted.', '„{{name}}“ wird gelöscht.'],
      summaryRepTarget_one: ['{{count}} rep', '{{count}} Wdh.'],
      summaryRepTarget_other: ['{{count}} reps', '{{count}} Wdh.'],
      summaryRepRange: ['{{min}}–{{max}} reps', '{{min}}–{{max}} Wdh.'],
      summaryDeload: ['{{percent}}% deload', '{{percent}} % Deload'],
      summaryEveryWeeks_one: ['every week', 'jede Woche'],
      summaryEveryWeeks_other: ['every {{count}} weeks', 'alle {{count}} Wochen'],
      history: ['History', 'Verlauf'],
      noHistory: ['No decisions yet', 'Noch keine Entscheidungen'],
      action: {
        increase: ['increase', 'Steigerung'],
        weight_increase: ['weight increase', 'Gewichtssteigerung'],
        deload: ['deload', 'Deload'],
        hold: ['hold', 'keine Änderung'],
      },
      changeWeight: ['Weight: {{from}} → {{to}} kg', 'Gewicht: {{from}} → {{to}} kg'],
      changeReps: ['Reps: {{from}} → {{to}}', 'Wdh.: {{from}} → {{to}}'],
      changeSets: ['Sets: {{from}} → {{to}}', 'Sätze: {{from}} → {{to}}'],
      suggestion: ['Suggestion', 'Vorschlag'],
      accept: ['Accept', 'Annehmen'],
      dismiss: ['Dismiss', 'Verwerfen'],
      applyThisSuggestion: ['Apply this suggestion', 'Diesen Vorschlag anwenden'],
      dismissSuggestion: ['Dismiss this suggestion', 'Diesen Vorschlag verwerfen'],
      applied: ['Applied', 'Angewendet'],
      dismissed: ['Not applied', 'Nicht angewendet'],
      outdated: ['Outdated', 'Überholt'],
      acceptNotApplied: [
        'The suggestion no longer applies: the prescription has changed since.',
        'Der Vorschlag passt nicht mehr: Die Vorgabe wurde inzwischen geändert.',
      ],
      acceptFailed: [
        'The suggestion could not be accepted.',
        'Der Vorschlag konnte nicht angenommen werden.',
      ],
      dismissFailed: [
        'The suggestion could not be dismissed.',
        'Der Vorschlag konnte nicht verworfen werden.',
      ],
      holdPlain: ['Held', 'Gehalten'],
      holdTargetNotMet: [
        'Held: weakest set {{weakest}} of {{target}} reps',
        'Gehalten: schwächster Satz {{weakest}} von {{target}} Wdh.',
      ],
      holdTargetNotMetPlain: [
        'Held: not every set hit the target',
        'Gehalten: nicht jeder Satz hat das Ziel erreicht',
      ],
      holdMissingReps: [
        'Held: reps not logged on every set',
        'Gehalten: nicht in jedem Satz Wdh. erfasst',
      ],
      holdNoCompletedSets: ['Held: no completed sets', 'Gehalten: keine abgeschlossenen Sätze'],
      holdCannotEvaluate: [
        'Held: rule has no usable target',
        'Gehalten: Regel hat kein nutzbares Ziel',
      ],
      holdRpeInBand: [
        'Held: avg RPE inside the target band',
        'Gehalten: mittlere RPE im Zielbereich',
      ],
      holdRpeMissing: [
        'Held: RPE missing on at least one set',
        'Gehalten: RPE fehlt in mindestens einem Satz',
      ],
      holdWeightBelowTarget: [
        'Held: a working set was below the prescribed load',
        'Gehalten: ein Arbeitssatz lag unter der vorgegebenen Last',
      ],
      holdSetsIncomplete: [
        'Held: fewer working sets than prescribed',
        'Gehalten: weniger Arbeitssätze als vorgegeben',
      ],
      holdStepBelowRounding: [
        'Held: step smaller than the plate increment',
        'Gehalten: Schritt kleiner als der Scheibenschritt',
      ],
      holdRepsNotLogged: [
        'Held: sets ticked off without logged reps',
        'Gehalten: Sätze ohne erfasste Wdh. abgehakt',
      ],
      holdRepRangeInBand: [
        'Held: within the rep range ({{weakest}} of {{target}}), weight stays until every working set reaches its upper bound',
        'Gehalten: im Wiederholungsbereich ({{weakest}} von {{target}}), das Gewicht bleibt, bis jeder Arbeitssatz die Obergrenze erreicht',
      ],
      holdRepRangeInBandPlain: [
        'Held: within the rep range, weight stays until every working set reaches its upper bound',
        'Gehalten: im Wiederholungsbereich, das Gewicht bleibt, bis jeder Arbeitssatz die Obergrenze erreicht',
      ],
      holdTimeBasedUnsupported: [
        'Held: timed sets, this rule progresses reps',
        'Gehalten: Sätze auf Zeit, diese Regel steigert Wiederholungen',
      ],
    },
  },
} satisfies Words;

/**
 * An augmentation of the catalogue module, for the type checker only: it leaves nothing behind at
 * run time. It counts as an augmentation because this file has an import and an export of its own.
 * Without either, the block would declare a new module of that name instead of extending the
 * existing one.
 */
declare module '@/i18n/catalogue' {
  // Must be an interface, as a type alias cannot be merged with an earlier declaration.
  interface WordFiles {
    /**
     * `typeof` takes the type from the value above, so a key that is added or renamed there
     * changes this type with no second edit. The member's name is not part of the path given to
     * `t`, which starts at `workouts`. It has to be unique within `WordFiles`, since a second
     * member of the same name with another type is a compile error.
     */
    progressionRules: typeof words;
  }
}
