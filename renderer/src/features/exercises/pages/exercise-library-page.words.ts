/*
 * Holds texts of the exercise library in English and German, from the list and its empty states to
 * the editor and the thumbnail dialog. The first entry of a pair is English and the second German.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are put together at run time, so a search for the full key doesn't find their use. The
 * library page appends noMatches or noExercises to "workouts.library." and adds "Hint" for the
 * description, so a renamed key must change together with its partner and with the page. The keys
 * under scope are the scope values of an exercise. The placeholder {{reason}} has to appear in
 * both languages, or one of them loses the server's answer.
 */
export const words = {
  workouts: {
    library: {
      newExerciseTitle: ['New exercise', 'Neue Übung'],
      editExerciseTitle: ['Edit exercise', 'Übung bearbeiten'],
      createFailed: ['The exercise could not be created', 'Die Übung konnte nicht erstellt werden'],
      partialSave: [
        'The exercise is saved, but its media are not linked yet. Save again to retry.',
        'Die Übung ist gespeichert, ihre Medien sind aber noch nicht verknüpft. Speichere erneut, um es noch einmal zu versuchen.',
      ],
      gone: ['This exercise no longer exists.', 'Diese Übung gibt es nicht mehr.'],
      noMatches: ['No exercise matches', 'Keine Übung passt'],
      noMatchesHint: [
        'Try another search or fewer filters.',
        'Versuche eine andere Suche oder weniger Filter.',
      ],
      noExercises: ['No exercises yet', 'Noch keine Übungen'],
      noExercisesHint: [
        'The catalogue and your own exercises will appear here.',
        'Hier erscheinen der Katalog und deine eigenen Übungen.',
      ],
      scope: {
        global: ['Catalogue', 'Katalog'],
        company: ['Company', 'Unternehmen'],
        private: ['Private', 'Privat'],
      },
      enlarge: ['Enlarge picture', 'Bild vergrößern'],
      imageFailed: ['The picture could not be loaded', 'Das Bild konnte nicht geladen werden'],
      watchOnYoutube: ['Watch on YouTube', 'Auf YouTube ansehen'],
      thumbnail: {
        title: ['Set thumbnail', 'Vorschaubild festlegen'],
        upload: ['Upload picture', 'Bild hochladen'],
        pictures: ['Pictures', 'Bilder'],
        refused: [
          'The server refused the thumbnail: {{reason}}',
          'Der Server hat das Vorschaubild abgelehnt: {{reason}}',
        ],
        saved: ['Thumbnail saved', 'Vorschaubild gespeichert'],
        fromVideo: ['From the video', 'Aus dem Video'],
        scrubHint: [
          'Move to the moment that shows the movement best.',
          'Spule zu dem Moment, der die Bewegung am besten zeigt.',
        ],
        useFrame: ['Use this frame', 'Dieses Bild verwenden'],
        videoUnavailable: ['The video can’t be played.', 'Das Video lässt sich nicht abspielen.'],
        captureFailed: [
          'The frame could not be captured.',
          'Das Bild konnte nicht aufgenommen werden.',
        ],
      },
    },
  },
} satisfies Words;
