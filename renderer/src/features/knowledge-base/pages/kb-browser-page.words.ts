/*
 * Supplies the wording of the knowledge base in two languages, each entry being a pair with
 * English first and German second. The groups follow the places where the texts appear, such as
 * forms, confirmations, toasts and refused changes. Code reaches an entry by its path under `kb`,
 * so the nesting is part of each key. Values in double braces are filled in by the caller, and
 * `$t(...)` pulls in another entry, so the name of the page is not repeated here.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are put together at run time, so a search for the full key doesn't find their use.
 * `kb.toast` gets a stem and an ending, as in `lesson` and `Updated`, and `kb.refused` gets the
 * name of the table, as in `kb_courses`. Renaming such an entry, or adding a level or table
 * without one, leaves the message without its text. Keep the order within a pair and the same
 * placeholders on both sides, since `{{reason}}` and `{{text}}` are matched by name. `satisfies`
 * checks the shape but keeps the exact keys in the type.
 */
export const words = {
  kb: {
    subtitle: [
      'Courses that clients work through in their app',
      'Kurse, die Klienten in ihrer App durcharbeiten',
    ],
    categories: ['Categories', 'Kategorien'],
    courses: ['Courses', 'Kurse'],
    content: ['Modules and lessons', 'Module und Lektionen'],
    noCategory: ['Without a category', 'Ohne Kategorie'],
    public: ['Public', 'Öffentlich'],
    private: ['Private', 'Privat'],
    notPublished: [
      'Not published to clients yet. Only the owner can do that.',
      'Noch nicht für Klienten veröffentlicht. Das kann nur der Inhaber.',
    ],
    publishToggle: {
      publish: ['Publish to clients', 'Für Klienten veröffentlichen'],
      unpublish: ['Withdraw from clients', 'Veröffentlichung zurückziehen'],
    },
    markdown: {
      empty: ['This lesson has no content yet.', 'Diese Lektion hat noch keinen Inhalt.'],
    },
    empty: {
      noCategories: ['No categories yet', 'Noch keine Kategorien'],
      noCategoriesBody: [
        'A category holds the courses on one topic.',
        'Eine Kategorie sammelt die Kurse zu einem Thema.',
      ],
      noCourses: ['No courses yet', 'Noch keine Kurse'],
      noCoursesBody: [
        'Create the first course of this category.',
        'Erstelle den ersten Kurs dieser Kategorie.',
      ],
      noModules: ['No modules yet', 'Noch keine Module'],
      noModulesBody: [
        'A module groups the lessons of a course.',
        'Ein Modul bündelt die Lektionen eines Kurses.',
      ],
      pickCourse: ['Choose a course.', 'Wähle einen Kurs.'],
    },
    form: {
      newCategory: ['New category', 'Neue Kategorie'],
      editCategory: ['Edit category', 'Kategorie bearbeiten'],
      newCourse: ['New course', 'Neuer Kurs'],
      editCourse: ['Edit course', 'Kurs bearbeiten'],
      newModule: ['New module', 'Neues Modul'],
      editModule: ['Edit module', 'Modul bearbeiten'],
      newLesson: ['New lesson', 'Neue Lektion'],
      editLesson: ['Edit lesson', 'Lektion bearbeiten'],
      title: ['Title', 'Titel'],
      description: ['Description', 'Beschreibung'],
      translationStays: [
        'You are editing the German text. The English one stays: “{{text}}”',
        'Du bearbeitest den deutschen Text. Der englische bleibt: „{{text}}“',
      ],
      moduleTitlePlaceholder: ['Title of the module', 'Titel des Moduls'],
      contentMarkdown: ['Content (Markdown)', 'Inhalt (Markdown)'],
      editing: ['Write', 'Schreiben'],
      preview: ['Preview', 'Vorschau'],
      create: ['Create', 'Erstellen'],
      add: ['Add', 'Hinzufügen'],
      save: ['Save', 'Speichern'],
      cancel: ['Cancel', 'Abbrechen'],
      contextChanged: [
        'The account or company has changed. This draft can no longer be saved.',
        'Konto oder Unternehmen haben gewechselt. Dieser Entwurf lässt sich nicht mehr speichern.',
      ],
      saveInProgress: ['The courses are still being saved.', 'Die Kurse werden noch gespeichert.'],
      saveBeforeClose: [
        'Save or cancel your draft under “$t(nav.knowledgeBase)” first.',
        'Speichere oder verwirf zuerst deinen Entwurf unter „$t(nav.knowledgeBase)“.',
      ],
    },
    aria: {
      editCategory: ['Edit category', 'Kategorie bearbeiten'],
      deleteCategory: ['Delete category', 'Kategorie löschen'],
      editCourse: ['Edit course', 'Kurs bearbeiten'],
      deleteCourse: ['Delete course', 'Kurs löschen'],
      editModule: ['Edit module', 'Modul bearbeiten'],
      deleteModule: ['Delete module', 'Modul löschen'],
      editLesson: ['Edit lesson', 'Lektion bearbeiten'],
      deleteLesson: ['Delete lesson', 'Lektion löschen'],
      publishCourse: ['Publish course', 'Kurs veröffentlichen'],
      unpublishCourse: ['Withdraw course', 'Kurs zurückziehen'],
    },
    confirm: {
      unassign: [
        'The client loses access to this course. Their progress stays.',
        'Der Klient verliert den Zugang zu diesem Kurs. Sein Fortschritt bleibt erhalten.',
      ],
      deleteCategory: [
        'Its courses stay, without a category.',
        'Die Kurse darin bleiben, ohne Kategorie.',
      ],
      deleteCourse: [
        'Its modules and lessons are deleted too, and clients lose the course.',
        'Auch seine Module und Lektionen werden gelöscht, und Klienten verlieren den Kurs.',
      ],
      deleteModule: ['Its lessons are deleted too.', 'Auch seine Lektionen werden gelöscht.'],
      discardTitle: ['Discard your draft?', 'Entwurf verwerfen?'],
      discardBody: [
        'An open form has unsaved input.',
        'Ein offenes Formular enthält ungespeicherte Eingaben.',
      ],
    },
    toast: {
      categoryCreated: ['Category created', 'Kategorie erstellt'],
      categoryUpdated: ['Category saved', 'Kategorie gespeichert'],
      courseCreated: ['Course created', 'Kurs erstellt'],
      courseUpdated: ['Course saved', 'Kurs gespeichert'],
      moduleCreated: ['Module created', 'Modul erstellt'],
      moduleUpdated: ['Module saved', 'Modul gespeichert'],
      lessonCreated: ['Lesson created', 'Lektion erstellt'],
      lessonUpdated: ['Lesson saved', 'Lektion gespeichert'],
      published: ['Course published', 'Kurs veröffentlicht'],
      unpublished: ['Course withdrawn', 'Kurs zurückgezogen'],
      deleted: ['Deleted', 'Gelöscht'],
      unassigned: ['Assignment removed', 'Zuweisung entfernt'],
      failed: ['That did not work: {{reason}}', 'Das hat nicht geklappt: {{reason}}'],
    },
    refused: {
      kb_categories: [
        'A change to a category was refused. {{reason}}',
        'Die Änderung einer Kategorie wurde abgelehnt. {{reason}}',
      ],
      kb_courses: [
        'A change to a course was refused. {{reason}}',
        'Die Änderung eines Kurses wurde abgelehnt. {{reason}}',
      ],
      kb_modules: [
        'A change to a module was refused. {{reason}}',
        'Die Änderung eines Moduls wurde abgelehnt. {{reason}}',
      ],
      kb_lessons: [
        'A change to a lesson was refused. {{reason}}',
        'Die Änderung einer Lektion wurde abgelehnt. {{reason}}',
      ],
      kb_assignments: [
        'A course assignment was refused. {{reason}}',
        'Eine Kurszuweisung wurde abgelehnt. {{reason}}',
      ],
      kb_progress: [
        'A change to course progress was refused. {{reason}}',
        'Die Änderung eines Kursfortschritts wurde abgelehnt. {{reason}}',
      ],
    },
  },
} satisfies Words;
