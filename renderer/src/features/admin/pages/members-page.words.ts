/*
 * Holds the English and German wording of the members page: its search, the coaching and reporting
 * lines, the invited rows and the questions asked before a role changes. Each pair has English
 * first. Names, dates, codes and counts come in through placeholders, which must match in both
 * languages.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The endings _one and _other are i18next plural forms of a single key: moreClients with count 1
 * gives "+1 client", with count 3 "+3 clients". Callers pass the key without the ending. Under
 * roleChange, manager and trainer stand for the new role, not the present one, and each has a
 * title and a message; keepsTeam lies beside them because it fits either change.
 */
export const words = {
  admin: {
    membersPage: {
      subtitle: [
        'Who is in the company, and who coaches whom',
        'Wer dazugehört und wer wen betreut',
      ],
      search: ['Name or address', 'Name oder Adresse'],
      assignTrainer: ['Assign trainer', 'Trainer zuweisen'],
      assignClients: ['Show clients', 'Klienten ansehen'],
      noClients: ['No clients', 'Keine Klienten'],
      moreClients_one: ['+{{count}} client', '+{{count}} Klient'],
      moreClients_other: ['+{{count}} clients', '+{{count}} Klienten'],
      supervisor: ['Reports to', 'Berichtet an'],
      supervisorOf: ['Supervisor of {{name}}', 'Vorgesetzte Person von {{name}}'],
      noSupervisor: ['No supervisor', 'Niemandem unterstellt'],
      noSupervisorHint: [
        'No manager’s overview will show the clients of this trainer.',
        'Die Klienten dieser Person stehen dann bei keinem Manager in der Übersicht.',
      ],
      outsideTeam: [
        'Not on your team: your overview shows only clients whom your team coaches.',
        'Nicht aus deinem Team: In deiner Übersicht stehen nur Klienten, die dein Team betreut.',
      ],
      reportsTo: ['Under {{name}}', 'Unter {{name}}'],
      invited: ['Invited', 'Eingeladen'],
      invitedOn: ['Invited on {{date}}', 'Eingeladen am {{date}}'],
      code: ['Code {{code}}', 'Code {{code}}'],
      invitationsFailed: [
        'The open invitations could not be read.',
        'Die offenen Einladungen konnten nicht geladen werden.',
      ],
      changeRole: ['Change role', 'Rolle ändern'],
      roleChange: {
        manager: {
          title: ['Make {{name}} a manager?', '{{name}} zum Manager machen?'],
          message: [
            'Managers administer contracts and invitations, and supervise trainers.',
            'Manager verwalten Verträge und Einladungen und führen Trainer.',
          ],
        },
        trainer: {
          title: ['Make {{name}} a trainer?', '{{name}} zum Trainer machen?'],
          message: [
            'Trainers work with their own clients and no longer administer the company.',
            'Trainer arbeiten mit ihren eigenen Klienten und verwalten das Unternehmen nicht mehr.',
          ],
        },
        keepsTeam: [
          'These still report to {{name}}: {{team}}.',
          'Weiterhin {{name}} unterstellt: {{team}}.',
        ],
      },
    },
  },
} satisfies Words;
