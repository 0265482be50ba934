/*
 * Supplies the English and German texts for exceptions to a single day and for holiday mode, as
 * pairs with the English text first. The components here read them with dotted keys such as
 * `workouts.overrides.title`. Some keys are put together at run time: the toolbar appends a
 * feature name or a state to the path, and the holiday form appends the name of the problem that
 * it found. Renaming such a key therefore means changing the value that is appended as well, and a
 * search for the full key does not find these uses.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The names under `mode` are repeated under `state`, because the list of standing exceptions falls
 * back to the mode where there is no state; a mode without its twin there would have no text.
 * `{{feature}}` and `{{max}}` are filled in by the caller, from the feature's label and from
 * `MAX_VACATION_DAYS`, so both languages need the same placeholder. The text `replaces` quotes the
 * button label `save` word for word in both languages, so the two change together. `satisfies`
 * checks the object against `Words` but keeps its own exact keys, which a type annotation would
 * widen.
 */
export const words = {
  workouts: {
    overrides: {
      title: ['Day exceptions', 'Tagesausnahmen'],
      skipOrReplace: ['Skip or replace', 'Auslassen oder ersetzen'],
      change: ['Change this day: {{feature}}', 'Diesen Tag ändern: {{feature}}'],
      feature: {
        workout: ['Workout', 'Training'],
        nutrition: ['Nutrition', 'Ernährung'],
        supplement: ['Supplements', 'Supplemente'],
        survey: ['Check-in', 'Check-in'],
      },
      modeLabel: ['Kind of exception', 'Art der Ausnahme'],
      mode: {
        skip: ['Skip', 'Auslassen'],
        replace: ['Replace', 'Ersetzen'],
        note: ['Note only', 'Nur Notiz'],
      },
      state: {
        skip: ['Skipped', 'Ausgelassen'],
        replace: ['Replaced', 'Ersetzt'],
        gone: ['Replacement missing', 'Ersatz fehlt'],
        note: ['Note', 'Notiz'],
        adjusted: ['Adjusted sets', 'Angepasste Sätze'],
      },
      payload: ['Replacement (JSON)', 'Ersatz (JSON)'],
      unreadable: [
        'The client’s app could not read this replacement.',
        'Die App des Klienten könnte diesen Ersatz nicht lesen.',
      ],
      incomplete: [
        'This exception can’t be saved yet.',
        'Diese Ausnahme lässt sich noch nicht speichern.',
      ],
      contractRequired: [
        'Choose a client with a contract first.',
        'Wähle zuerst einen Klienten mit Vertrag.',
      ],
      remove: ['Remove exception', 'Ausnahme entfernen'],
      removeMessage: [
        'Its note and adjusted targets are removed. Unless the day has another exception, it follows the plan again.',
        'Notiz und angepasste Vorgaben werden entfernt. Hat der Tag keine weitere Ausnahme, folgt er wieder dem Plan.',
      ],
      discardTitle: ['Discard the unsaved exception?', 'Ungespeicherte Ausnahme verwerfen?'],
      offlineSaved: [
        'Saved on this device. It is sent once you are online again.',
        'Auf diesem Gerät gespeichert. Wird gesendet, sobald du wieder online bist.',
      ],
      superseded: [
        'This day has been changed elsewhere in the meantime. That change stays.',
        'Dieser Tag wurde inzwischen anderswo geändert. Diese Änderung bleibt.',
      ],
      replacedOther: [
        'A colleague had just entered an exception for this day. Yours has replaced it: ask what it said.',
        'Jemand aus dem Team hatte gerade eine Ausnahme für diesen Tag eingetragen. Deine hat sie ersetzt: Frag nach, was darin stand.',
      ],
      replacePlan: ['Plan', 'Plan'],
      replacePlanPlaceholder: ['Choose a plan', 'Plan wählen'],
      replaceWorkout: ['Workout', 'Training'],
      replaceWorkoutPlaceholder: ['Choose a workout', 'Training wählen'],
      replaceSupplementPlan: ['Supplement plan', 'Supplementplan'],
      supplementClientRequired: [
        'This contract has no client.',
        'Dieser Vertrag hat keinen Klienten.',
      ],
      supplementUnavailable: [
        'The chosen plan is no longer available.',
        'Der gewählte Plan ist nicht mehr verfügbar.',
      ],
      supplementOutOfPeriod: [
        'This plan doesn’t run on that day, so the client would have no doses.',
        'Dieser Plan läuft an dem Tag nicht, der Klient hätte also keine Einnahmen.',
      ],
      supplementNoPlans: [
        'This client has no supplement plan.',
        'Dieser Klient hat keinen Supplementplan.',
      ],
    },
    vacation: {
      title: ['Holiday mode', 'Urlaubsmodus'],
      everyPlan: [
        'Skipped in every plan, also in one made for the trip.',
        'Wird in jedem Plan ausgelassen, auch in einem für die Reise.',
      ],
      habits: [
        'Habits are excused only if all four are chosen.',
        'Gewohnheiten sind nur entschuldigt, wenn alle vier gewählt sind.',
      ],
      save: ['Skip these days', 'Diese Tage auslassen'],
      badRange: [
        'Choose a last day on or after the first.',
        'Wähle einen letzten Tag, der nicht vor dem ersten liegt.',
      ],
      tooLong: [
        'A holiday lasts at most {{max}} days.',
        'Ein Urlaub dauert höchstens {{max}} Tage.',
      ],
      noFeature: ['Choose what to skip.', 'Wähle, was ausgelassen wird.'],
      replaces: [
        '“Skip these days” replaces the exceptions that they have:',
        '„Diese Tage auslassen“ ersetzt die Ausnahmen, die sie schon haben:',
      ],
      failedDays: ['These days could not be saved:', 'Diese Tage ließen sich nicht speichern:'],
    },
  },
} satisfies Words;
