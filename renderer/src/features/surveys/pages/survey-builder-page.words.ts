/*
 * Supplies the wording of the survey builder in two languages, as a tree of keys under
 * `surveys.builder`. Each leaf is a pair, English first and German second, and is looked up by its
 * dotted path, for example `surveys.builder.status.saved`. Nested groups such as `scale`, `media`
 * and `json` only lengthen that path. Nothing runs here: the tree is plain data, and `satisfies
 * Words` checks its form while the literal keys keep their types. Renaming or moving a key
 * therefore breaks the lookups that spell it out as a string.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Placeholders in double braces are filled by the caller and must have the same name in both
 * languages: `{{names}}`, `{{detail}}`, `{{min}}`. Single braces, as in `{age} >= 18`, are
 * condition syntax shown to the user and stay as they are. In the German example the keys and the
 * value are translated, but the operator `and` is not. The endings `_one` and `_other` are plural
 * forms that i18next picks from `count`: for 1 element `removePageMessage` gives the sentence
 * without a number, for 3 the one with “3 elements”, and 0 also takes `_other`. Callers name the
 * key without the ending.
 */
export const words = {
  surveys: {
    builder: {
      notFound: [
        'This survey was archived or no longer exists',
        'Dieser Fragebogen wurde archiviert oder existiert nicht mehr',
      ],
      archived: [
        'An archived survey cannot be edited. Duplicate it in the list to use it again.',
        'Ein archivierter Fragebogen lässt sich nicht bearbeiten. Dupliziere ihn in der Liste, um ihn wieder zu nutzen.',
      ],
      clientsKeepCopies: [
        'Clients keep their copy: you change it in their workspace. Assigned again, this survey doesn’t replace it, but comes beside it.',
        'Klienten behalten ihre Kopie: Du änderst sie bei ihnen. Neu zugewiesen ersetzt der Fragebogen sie nicht, sondern kommt dazu.',
      ],
      clientSurvey: ['Client’s survey', 'Fragebogen eines Klienten'],
      noPermission: [
        'You may no longer edit this survey. Your changes are not saved.',
        'Du darfst diesen Fragebogen nicht mehr bearbeiten. Deine Änderungen werden nicht gespeichert.',
      ],
      saveFailed: [
        'The survey could not be saved.',
        'Der Fragebogen konnte nicht gespeichert werden.',
      ],
      status: {
        saving: ['Saving …', 'Wird gespeichert …'],
        saved: ['Saved', 'Gespeichert'],
        unsaved: ['Unsaved changes', 'Nicht gespeichert'],
        untitled: [
          'Not saved: a question has no text yet',
          'Nicht gespeichert: Eine Frage hat noch keinen Text',
        ],
      },
      modes: {
        visual: ['Editor', 'Editor'],
        json: ['JSON', 'JSON'],
        preview: ['Preview', 'Vorschau'],
      },
      previewNote: [
        'Try answers to see the follow-up questions. Nothing is saved.',
        'Probiere Antworten aus, um die Folgefragen zu sehen. Nichts wird gespeichert.',
      ],
      survey: ['Description and schedule', 'Beschreibung und Zeitplan'],
      formTitle: ['Title of the form', 'Titel des Formulars'],
      formIntro: ['Introduction', 'Einleitung'],
      addPage: ['Add page', 'Seite hinzufügen'],
      pageProps: ['Page', 'Seite'],
      pageTitle: ['Page title', 'Seitentitel'],
      pageEarlier: ['Move page earlier', 'Seite nach vorn'],
      pageLater: ['Move page later', 'Seite nach hinten'],
      removePage: ['Remove page', 'Seite entfernen'],
      removePageMessage_one: [
        'The page will be removed with its element.',
        'Die Seite wird mit ihrem Element entfernt.',
      ],
      removePageMessage_other: [
        'The page will be removed with its {{count}} elements.',
        'Die Seite wird mit ihren {{count}} Elementen entfernt.',
      ],
      elementsOnPage_one: ['{{count}} element on this page', '{{count}} Element auf dieser Seite'],
      elementsOnPage_other: [
        '{{count}} elements on this page',
        '{{count}} Elemente auf dieser Seite',
      ],
      emptyPage: ['No questions on this page', 'Keine Fragen auf dieser Seite'],
      emptyPageHint: ['Choose a kind of question below.', 'Wähle unten eine Art von Frage.'],
      addQuestion: ['Add question', 'Frage hinzufügen'],
      addContentBlock: ['Add content', 'Inhalt hinzufügen'],
      toolbox: { panel: ['Group', 'Gruppe'] },
      panelNote: [
        'A group and its questions are edited in the JSON view.',
        'Eine Gruppe und ihre Fragen bearbeitest du in der JSON-Ansicht.',
      ],
      dragToReorder: ['Drag to reorder', 'Zum Sortieren ziehen'],
      removeQuestion: ['Remove question', 'Frage entfernen'],
      untitledQuestion: ['Untitled question', 'Frage ohne Titel'],
      conditional: ['Conditional', 'Bedingt'],
      backToPage: ['Back to the page’s settings', 'Zurück zu den Einstellungen der Seite'],
      question: ['Question', 'Frage'],
      helpText: ['Help text', 'Hilfetext'],
      advanced: ['Advanced', 'Erweitert'],
      answerKey: ['Answer key', 'Antwortschlüssel'],
      answerKeyHint: [
        'Conditions and earlier answers refer to this key and do not follow a change.',
        'Bedingungen und frühere Antworten nutzen diesen Schlüssel und folgen keiner Änderung.',
      ],
      answerKeyInvalid: [
        'Not applied: use a key without braces that no other question has.',
        'Nicht übernommen: Nimm einen Schlüssel ohne geschweifte Klammern, den keine andere Frage hat.',
      ],
      visibleIf: ['Show only if', 'Nur zeigen, wenn'],
      enableIf: ['Can be answered only if', 'Nur beantwortbar, wenn'],
      readOnlyIf: ['Read-only if', 'Schreibgeschützt, wenn'],
      visibleIfPlaceholder: ["{key} = 'value'", "{schlüssel} = 'wert'"],
      pickCondition: ['Pick an earlier answer', 'Frühere Antwort wählen'],
      brokenConditions: [
        'These have a condition on an answer that cannot be given before them: {{names}}',
        'Hier bezieht sich eine Bedingung auf eine Antwort, die vorher nicht möglich ist: {{names}}',
      ],
      missingAnswers: [
        'No earlier question has this answer: {{answers}}',
        'Keine frühere Frage hat diese Antwort: {{answers}}',
      ],
      unreadableCondition: [
        "This condition cannot be read and is ignored. Example: {age} >= 18 and {goal} = 'run'",
        "Diese Bedingung ist nicht lesbar und wird ignoriert. Beispiel: {alter} >= 18 and {ziel} = 'laufen'",
      ],
      choices: ['Choices', 'Antwortmöglichkeiten'],
      choiceLabelPlaceholder: ['Label', 'Text'],
      choiceValuePlaceholder: ['Value', 'Wert'],
      choiceValuesInvalid: [
        'Each choice needs a value of its own.',
        'Jede Antwortmöglichkeit braucht einen eigenen Wert.',
      ],
      addChoice: ['Add choice', 'Antwort hinzufügen'],
      scale: {
        min: ['From', 'Von'],
        max: ['To', 'Bis'],
        step: ['Step', 'Schritt'],
        invalid: [
          'The end must be above the start, and the step above 0.',
          'Das Ende muss über dem Anfang liegen und der Schritt über 0.',
        ],
      },
      tracking: {
        enabled: ['Record as a measurement', 'Als Messwert erfassen'],
        unit: ['Ask for it in {{unit}}', 'In {{unit}} erfragen'],
        scale: ['Ask for it from {{min}} to {{max}}', 'Von {{min}} bis {{max}} erfragen'],
        otherScale: [
          'This question goes from {{min}} to {{max}}. Give it the scale above, or its answers will be misread.',
          'Diese Frage geht von {{min}} bis {{max}}. Gib ihr die Skala von oben, sonst werden ihre Antworten falsch gelesen.',
        ],
        autoSave: ['Save it automatically', 'Automatisch speichern'],
      },
      markdown: {
        text: ['Text', 'Text'],
        bold: ['Bold', 'Fett'],
        italic: ['Italic', 'Kursiv'],
        heading: ['Heading', 'Überschrift'],
        list: ['List', 'Liste'],
        link: ['Link', 'Link'],
      },
      media: {
        upload: ['Upload file', 'Datei hochladen'],
        replace: ['Replace file', 'Datei ersetzen'],
        remove: ['Remove file', 'Datei entfernen'],
        caption: ['Caption', 'Bildunterschrift'],
        cover: ['Cover image', 'Titelbild'],
        chooseCover: ['Choose cover', 'Titelbild wählen'],
        removeCover: ['Remove cover', 'Titelbild entfernen'],
        noCoverReference: [
          'Cover image upload returned no media reference',
          'Das Hochladen des Titelbilds hat keine Datei ergeben',
        ],
      },
      json: {
        syntax: [
          'Not applied: this is not valid JSON.',
          'Nicht übernommen: Das ist kein gültiges JSON.',
        ],
        shape: [
          'Not applied: “{{detail}}” is missing or has the wrong form.',
          'Nicht übernommen: „{{detail}}“ fehlt oder hat die falsche Form.',
        ],
        repeatedKey: [
          'Not applied: the answer key “{{detail}}” is used twice.',
          'Nicht übernommen: Der Antwortschlüssel „{{detail}}“ kommt doppelt vor.',
        ],
        discard: ['Back to the last valid text', 'Zurück zum letzten gültigen Text'],
      },
    },
  },
} satisfies Words;
