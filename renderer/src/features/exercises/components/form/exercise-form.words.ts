/*
 * Holds the labels, hints and error messages of the exercise form as pairs, English first and
 * German second. Components reach them by dotted path: the type select of a picture row, for
 * example, builds `workouts.exerciseForm.mediaType.video` from its value and shows "Video". The
 * object is checked against `Words`, and its exact type is then merged into the catalogue's
 * `WordFiles` interface. Nothing here picks a language or enforces the limits that the hints
 * mention.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the literal keys, which a `: Words` annotation would
 * widen away. Several groups are looked up with a value as the last key, so their keys must match
 * those values exactly: `exerciseModality` the modalities in the taxonomy fields, `mediaType` the
 * media types, `difficultyLevel` the normalized difficulty. Renaming such a key breaks the lookup,
 * not just the text. Numbers in the hints, such as 20 tags or 10 cues of 120 characters, are plain
 * text, so a changed limit has to be changed in both languages here too.
 */
export const words = {
  enums: {
    exerciseModality: {
      strength: ['Resistance', 'Widerstand'],
      cardio: ['Cardio', 'Cardio'],
      plyometric: ['Plyometric', 'Plyometrisch'],
      isometric: ['Isometric', 'Isometrisch'],
      stretching: ['Stretching', 'Dehnen'],
    },
  },
  workouts: {
    exerciseForm: {
      name: ['Name', 'Name'],
      description: ['Description', 'Beschreibung'],
      instructions: ['Instructions', 'Ausführung'],
      variantOf: ['Variant of', 'Variante von'],
      notSet: ['Not set', 'Keine Angabe'],
      difficulty: ['Difficulty', 'Schwierigkeit'],
      difficultyLevel: {
        beginner: ['Beginner', 'Einsteiger'],
        intermediate: ['Intermediate', 'Mittel'],
        advanced: ['Advanced', 'Fortgeschritten'],
      },
      tags: ['Tags', 'Schlagwörter'],
      tagsHint: ['Separated by commas, up to 20', 'Durch Kommas getrennt, bis zu 20'],
      muscles: ['Muscles', 'Muskeln'],
      addMuscle: ['Search a muscle to add', 'Muskel suchen und hinzufügen'],
      muscleNamePlaceholder: ['Muscle', 'Muskel'],
      engagementIntensity: ['Engagement', 'Beanspruchung'],
      taxonomy: ['Classification', 'Einordnung'],
      categories: ['Categories', 'Kategorien'],
      movementPattern: ['Movement', 'Bewegung'],
      modality: ['Modality', 'Trainingsform'],
      coaching: ['Coaching', 'Coaching'],
      formCues: ['Form cues', 'Technikhinweise'],
      commonMistakes: ['Common mistakes', 'Häufige Fehler'],
      safetyNotes: ['Safety notes', 'Sicherheitshinweise'],
      cuesHint: [
        'One per line, up to 10 of 120 characters',
        'Ein Eintrag pro Zeile, bis zu 10 mit je 120 Zeichen',
      ],
      breathing: ['Breathing', 'Atmung'],
      tempo: ['Tempo', 'Tempo'],
      needsSpotter: ['Spotter', 'Hilfestellung'],
      spotter: {
        none: ['Not needed', 'Nicht nötig'],
        optional: ['Optional', 'Optional'],
        recommended: ['Recommended', 'Empfohlen'],
        required: ['Required', 'Erforderlich'],
      },
      isUnilateral: ['One side at a time', 'Einseitige Übung'],
      tracksSides: ['Log left and right separately', 'Links und rechts getrennt erfassen'],
      media: ['Pictures and videos', 'Bilder und Videos'],
      mediaKind: ['Type', 'Art'],
      mediaType: {
        image: ['Picture', 'Bild'],
        video: ['Video', 'Video'],
        youtube: ['YouTube', 'YouTube'],
      },
      mediaLabel: ['Label', 'Beschriftung'],
      address: ['Address', 'Adresse'],
      addAddress: ['Add address', 'Adresse hinzufügen'],
      upload: ['Upload file', 'Datei hochladen'],
      uploaded: ['uploaded', 'hochgeladen'],
      moveUp: ['Move up', 'Nach oben'],
      metrics: ['Tracked metrics', 'Erfasste Metriken'],
      saveMetrics: ['Save metrics', 'Metriken speichern'],
      metricsHint: ['Changing these needs a connection', 'Zum Ändern brauchst du eine Verbindung'],
      metricsSaved: ['Metrics saved', 'Metriken gespeichert'],
      metricsConflict: [
        'The exercise was changed elsewhere. Your selection is kept: save again to apply it anyway.',
        'Die Übung wurde anderswo geändert. Deine Auswahl bleibt: Speichere erneut, um sie trotzdem zu übernehmen.',
      ],
      defaultPrescription: ['Default prescription', 'Standardvorgabe'],
      sets: ['Sets', 'Sätze'],
      checkFields: [
        'Some fields of the exercise need correcting.',
        'Einige Felder der Übung müssen korrigiert werden.',
      ],
      nameRequired: ['Name is required', 'Gib einen Namen ein'],
      nameTooLong: ['Name too long', 'Der Name ist zu lang'],
      descriptionTooLong: ['Description too long', 'Die Beschreibung ist zu lang'],
      instructionsTooLong: ['Instructions too long', 'Die Ausführung ist zu lang'],
      mediaSourceRequired: [
        'Must provide a URL or uploaded file',
        'Gib eine Adresse mit https:// an oder lade eine Datei hoch',
      ],
      muscleNameRequired: ['Muscle name is required', 'Gib dem Muskel einen Namen'],
      tooLong: ['Text too long', 'Der Text ist zu lang'],
      tooMany: ['Too many entries', 'Zu viele Einträge'],
      invalid: ['Invalid value', 'Ungültiger Wert'],
    },
  },
} satisfies Words;

/**
 * Declaration merging adds to the existing interface instead of replacing it. It exists for the
 * type checker alone and adds nothing at run time.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    /**
     * The property name has to be unique among the merged declarations, because TypeScript rejects
     * a second one of the same name with a different type. `typeof words` follows the object, so a
     * new text needs no edit here.
     */
    exerciseForm: typeof words;
  }
}
