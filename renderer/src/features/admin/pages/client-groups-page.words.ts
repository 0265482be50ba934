/*
 * Holds the English and German wording of the client groups page, its cards and its form. Several
 * texts are templates that i18next completes with a count, a name, a limit or another text from
 * the catalogue.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in _one and _other are plural forms, chosen by `count`: 1 gives “1 member”, 4 gives
 * “4 members”, and 0 takes the _other form too. The code asks for the key without its ending.
 * ownMembers has no such forms and reads the same for every count.
 * $t(clients.panels.featureSettings) inserts the text of that other key, so the hints follow when
 * the panel's label changes; if the key itself moves, both languages of both hints must be changed
 * with it.
 */
export const words = {
  admin: {
    clientGroups: {
      subtitle: [
        'Clients who share a programme and its app features',
        'Klienten mit gemeinsamem Programm und gleichen App-Funktionen',
      ],
      new: ['New group', 'Neue Gruppe'],
      create: ['Create group', 'Gruppe erstellen'],
      editHeading: ['Edit {{name}}', '{{name}} bearbeiten'],
      saveChanges: ['Save changes', 'Änderungen speichern'],
      empty: ['No groups yet', 'Noch keine Gruppen'],
      emptyHint: [
        'A group gives its clients a colour and the same app features.',
        'Eine Gruppe gibt ihren Klienten eine Farbe und dieselben App-Funktionen.',
      ],
      deleteMessage: [
        'Its members stay your clients, without a group.',
        'Die Mitglieder bleiben Klienten, dann ohne Gruppe.',
      ],
      card: {
        members_one: ['{{count}} member', '{{count}} Mitglied'],
        members_other: ['{{count}} members', '{{count}} Mitglieder'],
        loadingMembers: ['Loading members …', 'Mitglieder werden geladen …'],
        noMembers: [
          'No members yet. A client’s group is chosen in their profile, under “$t(clients.panels.featureSettings)”.',
          'Noch keine Mitglieder. Die Gruppe wählst du im Profil eines Klienten unter „$t(clients.panels.featureSettings)“.',
        ],
        ownMembers: ['{{count}} of your clients', '{{count}} deiner Klienten'],
        noOwnMembers: [
          'None of your clients is in this group. You choose it in their profile, under “$t(clients.panels.featureSettings)”.',
          'Keiner deiner Klienten ist in dieser Gruppe. Du wählst sie in deren Profil unter „$t(clients.panels.featureSettings)“.',
        ],
        more_one: ['+{{count}} more', '+{{count}} weiteres'],
        more_other: ['+{{count}} more', '+{{count}} weitere'],
      },
      form: {
        name: ['Name', 'Name'],
        nameRequired: ['Give the group a name.', 'Gib der Gruppe einen Namen.'],
        nameTooLong: ['At most {{max}} characters.', 'Höchstens {{max}} Zeichen.'],
        abbreviation: ['Abbreviation', 'Kürzel'],
        defaultTrainer: ['Default trainer', 'Standardtrainer'],
        color: ['Colour', 'Farbe'],
        chooseImage: ['Choose a picture', 'Bild wählen'],
        removeImage: ['Remove picture', 'Bild entfernen'],
        features: ['App features of its members', 'App-Funktionen der Mitglieder'],
      },
    },
  },
} satisfies Words;
