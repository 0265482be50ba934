/*
 * Holds the English and German wording for assigning courses, both for the list of a client's
 * assignments and for the pickers that assign to a client or a group. Each entry is a pair with
 * English first and German second, and swapping the two would show the wrong language.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The endings _one and _other are plural forms that i18next picks by count, while callers use the
 * key without the ending: "kb.assignments.count" with count 1 gives "1 course assigned", and with
 * 0 or 3 the plural wording. Names in double braces must match the values that the caller passes,
 * and both languages of a pair need the same ones. A $t(...) inside a text inserts another entry,
 * so the referenced key has to exist. The satisfies clause checks the shape without widening the
 * type of the keys.
 */
export const words = {
  kb: {
    assignments: {
      count_one: ['{{count}} course assigned', '{{count}} Kurs zugewiesen'],
      count_other: ['{{count}} courses assigned', '{{count}} Kurse zugewiesen'],
      assignToGroup: ['Assign to a group', 'Einer Gruppe zuweisen'],
      assignCourse: ['Assign course', 'Kurs zuweisen'],
      assign: ['Assign', 'Zuweisen'],
      emptyTitle: ['No courses assigned', 'Keine Kurse zugewiesen'],
      emptyBody: [
        'Assigned courses appear here with the progress made in them.',
        'Zugewiesene Kurse stehen hier mit ihrem Fortschritt.',
      ],
      courseLabel: ['Course {{id}}', 'Kurs {{id}}'],
      unassignAria: ['Remove assignment', 'Zuweisung entfernen'],
      lastCompleted: [
        'Last lesson completed on {{date}}',
        'Letzte Lektion abgeschlossen am {{date}}',
      ],
      pickerHeading: ['Choose a course', 'Kurs auswählen'],
      pickCategory: ['Choose a category.', 'Wähle eine Kategorie.'],
      allAssigned: [
        'This category has no further course to assign.',
        'In dieser Kategorie gibt es keinen weiteren Kurs zum Zuweisen.',
      ],
      assigned: ['“{{title}}” assigned', '„{{title}}“ zugewiesen'],
      missingAuth: [
        'Sign in again to assign courses.',
        'Melde dich erneut an, um Kurse zuzuweisen.',
      ],
      group: ['Group', 'Gruppe'],
      course: ['Course', 'Kurs'],
      noGroups: [
        'There are no client groups yet. Owners and managers create them under “$t(admin.sidebar.items.admin-client-groups)”.',
        'Es gibt noch keine Klientengruppen. Inhaber und Manager legen sie unter „$t(admin.sidebar.items.admin-client-groups)“ an.',
      ],
      noCourses: ['There are no courses yet.', 'Es gibt noch keine Kurse.'],
      pickGroup: ['Choose a group and a course.', 'Wähle eine Gruppe und einen Kurs.'],
      groupPreview_one: [
        '{{count}} member, {{skipped}} with this course already',
        '{{count}} Mitglied, davon {{skipped}} schon mit diesem Kurs',
      ],
      groupPreview_other: [
        '{{count}} members, {{skipped}} with this course already',
        '{{count}} Mitglieder, davon {{skipped}} schon mit diesem Kurs',
      ],
      ownGroupPreview: [
        '{{count}} of your clients, {{skipped}} with this course already',
        '{{count}} deiner Klienten, davon {{skipped}} schon mit diesem Kurs',
      ],
      groupAssigned_one: ['Assigned to {{count}} client', '{{count}} Klienten zugewiesen'],
      groupAssigned_other: ['Assigned to {{count}} clients', '{{count}} Klienten zugewiesen'],
    },
  },
} satisfies Words;
