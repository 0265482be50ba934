/*
 * Tells the shared library code how to list phases and turns each row into an item whose
 * description is its notes.
 */
import { type PhaseRow, toPhaseCardVM } from './phase-records';

export const PHASE_LIBRARY = {
  kind: 'phase',
  table: 'phases',
  mapItem: (row: PhaseRow) => ({ ...toPhaseCardVM(row), description: row.notes }),
  order: { orderBy: 'updated_at', orderDir: 'DESC' },
  words: 'phases',
  icon: 'calendar-clock',
  editorTab: 'phase-template',
} as const;
