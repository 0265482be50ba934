import type { TableRow } from '@shared/sdk/table-row';
import { type Moment, rulesOf } from './edit-rules';

type Assignment = TableRow<'kb_assignments'>;

/** A course that is assigned again to the same person keeps its assignment's identity. */
function existingKBAssignment(entity: Assignment, { reader }: Moment): Assignment | null {
  const { course_id, assigned_to, company_id } = entity;
  if (!course_id || !assigned_to || !company_id) return null;
  const [first, second] = reader.rows('kb_assignments', {
    where: { course_id, assigned_to, company_id },
    includeDeleted: true,
    limit: 2,
  });
  if (second) {
    throw new Error(
      'Conflicting course assignments. Synchronize before assigning this course again.',
    );
  }
  return first ?? null;
}

export const kbAssignments = rulesOf<'kb_assignments'>({
  renewed: existingKBAssignment,
  // The server keeps what an assignment doesn't name, such as the day on which it was due before.
  completed: ({ before, change }) => (before ? change : { due_date: null, ...change }),
});
