/*
 * Holds the interface texts for changing the targets of one day and for setting the next target in
 * the plan, each as a pair of English and German. It is plain data: the nested keys make up the
 * path by which a text is looked up, such as workouts.nextTarget.saved.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * English stands first and German second in each pair, so a new text needs both, in that order.
 * `satisfies` checks the shape against Words but keeps the exact keys in the inferred type, which
 * an annotation would widen.
 */
export const words = {
  workouts: {
    occurrence: {
      exercise: ['Exercise', 'Übung'],
      onlyThisDay: ['Targets, for this day only', 'Vorgaben, nur für diesen Tag'],
      loggedInApp: [
        'You can log the workout here once the client has started it in the app.',
        'Eintragen kannst du das Training hier, sobald der Klient es in der App begonnen hat.',
      ],
      saved: ['Targets saved for this day', 'Vorgaben für diesen Tag gespeichert'],
      reset: ['Discard and reload', 'Verwerfen und neu laden'],
    },
    nextTarget: {
      title: ['Next target', 'Nächste Vorgabe'],
      reload: ['Reload', 'Neu laden'],
      saved: ['Saved in the plan', 'Im Plan gespeichert'],
      invalid: [
        'Enter numbers of 0 or more, and whole repetitions or a range such as 8–12.',
        'Gib Zahlen ab 0 ein und ganze Wiederholungen oder einen Bereich wie 8–12.',
      ],
      withoutReps: [
        'This exercise is planned without repetitions. Change its other targets, such as the duration, in the plan.',
        'Diese Übung ist ohne Wiederholungen geplant. Ändere ihre anderen Vorgaben, etwa die Dauer, im Plan.',
      ],
      noWorkingSets: [
        'The plan has no working sets for this exercise. Add them in the plan.',
        'Der Plan hat keine Arbeitssätze für diese Übung. Füge sie im Plan hinzu.',
      ],
      restPause: [
        'Rest-pause sets have targets for their mini-sets. Change them in the plan.',
        'Rest-Pause-Sätze haben Vorgaben für ihre Mini-Sätze. Ändere sie im Plan.',
      ],
    },
  },
} satisfies Words;
