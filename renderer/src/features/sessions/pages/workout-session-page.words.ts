/*
 * Holds the texts of the session page and of the reasons why a change was refused, each as a pair
 * of English and German. The page looks them up by path, as in workouts.session.notFound. Entries
 * with double braces are filled in by i18next from the values that the caller passes, so the names
 * in the braces are part of the agreement with the calling code and have to be the same in both
 * languages.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * setsRatio is asked for without its suffix: i18next picks `_one` or `_other` by `count`, which
 * here is the total and not the number completed. Two of two sets gives '2/2 sets', none of one
 * gives '0/1 set'. The plural forms therefore need `count` as a number, and renaming the
 * placeholder would break the choice. The page's tests find buttons by these English texts, such
 * as 'Log set', 'Skip' and 'Replace exercise', so a new wording has to be made there as well.
 */
export const words = {
  common: { unknownExercise: ['Unknown exercise', 'Unbekannte Übung'] },
  workouts: {
    session: {
      notFound: ['This session no longer exists', 'Diese Einheit gibt es nicht mehr'],
      entries: ['Exercises', 'Übungen'],
      noEntries: ['No exercises in this session', 'Keine Übungen in dieser Einheit'],
      noSets: ['No sets', 'Keine Sätze'],
      setsRatio_one: ['{{completed}}/{{count}} set', '{{completed}}/{{count}} Satz'],
      setsRatio_other: ['{{completed}}/{{count}} sets', '{{completed}}/{{count}} Sätze'],
      startedAt: ['started {{time}}', 'begonnen {{time}}'],
      activeTime: ['Active time', 'Aktive Zeit'],
      rest: ['Rest', 'Pause'],
      endRest: ['End the rest', 'Pause beenden'],
      sets: ['Sets', 'Sätze'],
      volume: ['Volume', 'Volumen'],
      end: ['End session', 'Einheit beenden'],
      endMessage: [
        'Sets logged: {{completed}} of {{total}}.',
        'Eingetragene Sätze: {{completed}} von {{total}}.',
      ],
      addExercise: ['Add exercise', 'Übung hinzufügen'],
      replaceExercise: ['Replace exercise', 'Übung ersetzen'],
      swapFailed: ['The exercise was not replaced.', 'Die Übung wurde nicht ersetzt.'],
      planned: ['Planned', 'Geplant'],
      record: ['Record', 'Rekord'],
      effectiveLoad: ['effective {{load}}', 'effektiv {{load}}'],
      invalid: ['Not valid', 'Ungültig'],
      invalidLost: [
        '“{{text}}” is not valid and was not saved.',
        '„{{text}}“ ist ungültig und wurde nicht gespeichert.',
      ],
      skip: ['Skip', 'Auslassen'],
      logSet: ['Log set', 'Eintragen'],
      reopen: ['Reopen', 'Wieder öffnen'],
      addVideo: ['Add video', 'Filmen'],
      playVideo: ['Play video', 'Abspielen'],
      video: ['Form-check video', 'Technikvideo'],
      videoUnsent: [
        'This video has not been added to its set yet.',
        'Dieses Video wurde noch nicht zu seinem Satz hinzugefügt.',
      ],
      videoTargetGone: [
        'This set no longer exists. The video was not added.',
        'Diesen Satz gibt es nicht mehr. Das Video wurde nicht hinzugefügt.',
      ],
      videoTaken: [
        'This set has a video by now. Yours was not added.',
        'Zu diesem Satz gibt es inzwischen ein Video. Deines wurde nicht hinzugefügt.',
      ],
      mediaUnavailable: ['The video could not be loaded.', 'Das Video ließ sich nicht laden.'],
    },
    refusals: {
      syncing: [
        'Earlier changes have not reached the server yet. Try again once you are online.',
        'Frühere Änderungen sind noch nicht auf dem Server. Versuche es erneut, sobald du online bist.',
      ],
      changed: [
        'This was changed elsewhere in the meantime. Reload it before you save.',
        'Das wurde inzwischen anderswo geändert. Lade es vor dem Speichern neu.',
      ],
      exception: [
        'This day is skipped or has another workout.',
        'Dieser Tag ist ausgelassen oder hat ein anderes Training.',
      ],
      twoExceptions: [
        'This day has two exceptions, the client’s own and one from your team. Remove one under “Day exceptions” before you adjust its sets.',
        'Dieser Tag hat zwei Ausnahmen, eine vom Klienten und eine aus deinem Team. Entferne eine davon unter „Tagesausnahmen“, bevor du seine Sätze anpasst.',
      ],
      loadUnits: [
        'The sets were logged in different load units.',
        'Die Sätze wurden in verschiedenen Lasteinheiten eingetragen.',
      ],
      unlinked: [
        'This exercise is not part of a plan that you can edit.',
        'Diese Übung gehört zu keinem Plan, den du bearbeiten kannst.',
      ],
      over: [
        'The plan does not ask for this exercise again.',
        'Der Plan sieht diese Übung nicht noch einmal vor.',
      ],
    },
  },
} satisfies Words;
