/*
 * Holds the texts of the dictation dialog, each as a pair with English first and German second.
 * The nesting spells the translation key, so the first text below is reached as
 * workouts.dictation.title. Some groups are addressed by keys built at run time: the error note
 * picks from errors through its table, and the recorder row picks from mic by the recorder's
 * error. Renaming a key there means changing the code that builds it.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled by the caller and must be the same in both languages. Keys
 * that end in _one and _other are the plural forms of i18next: the caller leaves the suffix off
 * and passes count, so wait.hours with count 1 reads "1 hour" and with count 2 "2 hours". That
 * result is then put into errors.quotaWait, giving "Try again in 2 hours.", so the wait texts must
 * fit after "in" in both languages. The closing satisfies checks the shape against Words and still
 * keeps the exact keys in the type.
 */
export const words = {
  workouts: {
    dictation: {
      title: ['Dictate plan', 'Plan diktieren'],
      text: ['Or type the plan', 'Oder tippe den Plan'],
      textPlaceholder: [
        'Monday Push: bench press 3x10 60 kg, overhead press 3x8-12 rest 90 s\nThursday Cardio: running 6x400 m',
        'Montag Push: Bankdrücken 3x10 60 kg, Schulterdrücken 3x8-12 Pause 90 s\nDonnerstag Ausdauer: Laufen 6x400 m',
      ],
      structure: ['Create draft', 'Entwurf erstellen'],
      structureAgain: ['Draft again', 'Neu entwerfen'],
      discardDraft: ['Discard draft', 'Entwurf verwerfen'],
      record: {
        start: ['Record', 'Aufnehmen'],
        hint: [
          'Name days, exercises and sets; up to {{max}} min',
          'Nenne Tage, Übungen und Sätze; bis zu {{max}} min',
        ],
        stop: ['Stop', 'Stoppen'],
        discard: ['Discard', 'Verwerfen'],
        recorded: ['Recorded: {{duration}}', 'Aufgenommen: {{duration}}'],
        send: ['Send recording', 'Aufnahme senden'],
      },
      mic: {
        denied: [
          'Access to the microphone was denied.',
          'Der Zugriff auf das Mikrofon wurde verweigert.',
        ],
        blocked: [
          'The system’s privacy settings block the microphone.',
          'Die Datenschutzeinstellungen des Systems sperren das Mikrofon.',
        ],
        noDevice: ['No microphone was found.', 'Es wurde kein Mikrofon gefunden.'],
        busy: [
          'Another program is using the microphone. Close it and try again.',
          'Ein anderes Programm verwendet das Mikrofon. Schließe es und versuche es erneut.',
        ],
        unsupported: [
          'Recording is not possible on this computer.',
          'Auf diesem Computer ist keine Aufnahme möglich.',
        ],
        unknown: [
          'The microphone could not be opened.',
          'Das Mikrofon konnte nicht geöffnet werden.',
        ],
        openSettings: ['Open settings', 'Einstellungen öffnen'],
      },
      review: {
        newDay: ['New day', 'Neuer Tag'],
        appendTo: ['Add to', 'Ergänzt'],
        dayName: ['Name of the day', 'Name des Tages'],
        dayNamePlaceholder: ['Name (optional)', 'Name (optional)'],
        noSchedule: ['Not scheduled', 'Nicht eingeplant'],
        scheduleNotApplied: [
          'Keeps its own schedule, not: {{schedule}}',
          'Behält seinen Zeitplan, nicht: {{schedule}}',
        ],
        exerciseFor: ['Exercise for “{{spoken}}”', 'Übung für „{{spoken}}“'],
        pick: ['Choose an exercise', 'Übung wählen'],
        unmatched: ['Not found', 'Nicht gefunden'],
        ambiguous: ['“{{spoken}}”: check', '„{{spoken}}“: prüfen'],
        isThere: ['Already in this workout', 'Steht schon im Training'],
        rest: ['{{seconds}} s rest', '{{seconds}} s Pause'],
        defaultSets: ['Default sets', 'Standardsätze'],
        notPlaced: ['Not understood: {{fragments}}', 'Nicht verstanden: {{fragments}}'],
        entries_one: ['{{count}} entry', '{{count}} Eintrag'],
        entries_other: ['{{count}} entries', '{{count}} Einträge'],
        unresolved_one: ['{{count}} entry needs an exercise', '{{count}} Eintrag ohne Übung'],
        unresolved_other: ['{{count}} entries need an exercise', '{{count}} Einträge ohne Übung'],
      },
      wait: {
        hours_one: ['{{count}} hour', '{{count}} Stunde'],
        hours_other: ['{{count}} hours', '{{count}} Stunden'],
        minutes_one: ['{{count}} minute', '{{count}} Minute'],
        minutes_other: ['{{count}} minutes', '{{count}} Minuten'],
        seconds_one: ['{{count}} second', '{{count}} Sekunde'],
        seconds_other: ['{{count}} seconds', '{{count}} Sekunden'],
      },
      errors: {
        dismiss: ['Dismiss the message', 'Meldung ausblenden'],
        emptyInput: ['Say or type the plan first.', 'Sprich oder tippe zuerst den Plan.'],
        audioTooLarge: [
          'The recording is too long. Dictate the plan in parts.',
          'Die Aufnahme ist zu lang. Diktiere den Plan in Teilen.',
        ],
        textTooLong: [
          'The text is too long. Enter the plan in parts.',
          'Der Text ist zu lang. Gib den Plan in Teilen ein.',
        ],
        unavailable: [
          'Speech is not available at present. You can type the plan instead.',
          'Sprache ist zurzeit nicht verfügbar. Du kannst den Plan stattdessen tippen.',
        ],
        quota: [
          'The limit for dictation is reached. Try again later.',
          'Das Limit für Diktate ist erreicht. Versuche es später erneut.',
        ],
        quotaWait: [
          'The limit for dictation is reached. Try again in {{wait}}.',
          'Das Limit für Diktate ist erreicht. Versuche es in {{wait}} erneut.',
        ],
        featureDisabled: [
          'Dictation is switched off for your account.',
          'Das Diktieren ist für dein Konto ausgeschaltet.',
        ],
        network: [
          'The server could not be reached. Your input is kept.',
          'Der Server ist nicht erreichbar. Deine Eingabe bleibt erhalten.',
        ],
        invalidResponse: [
          'The server’s draft could not be read.',
          'Der Entwurf des Servers konnte nicht gelesen werden.',
        ],
        applyFailed: [
          'Nothing was applied. Try again.',
          'Es wurde nichts übernommen. Versuche es erneut.',
        ],
        unknown: ['The draft could not be created.', 'Der Entwurf konnte nicht erstellt werden.'],
      },
    },
  },
} satisfies Words;
