import type { Words } from '@/i18n/catalogue';

/** Records that no screen names in the singular. */
export const words = {
  tables: {
    supervisor: ['Supervisor', 'Vorgesetzte Person'],
    trainerAssignment: ['Trainer assignment', 'Trainerzuweisung'],
    program: ['Programme', 'Programm'],
    substitution: ['Substitution', 'Vertretung'],
  },
} satisfies Words;
