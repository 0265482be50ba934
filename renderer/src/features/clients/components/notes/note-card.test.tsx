/*
 * Checks that a note card shows the day the note was written, not the day of its last change.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { formatDate } from '@/lib/format';
import { NoteCard } from './note-card';

it('keeps its day when it is pinned later', () => {
  const note = { id: 'n', content: 'Seit gestern Schmerzen im Knie', is_pinned: true };
  const created_at = '2026-03-03T10:00:00Z';
  const actions = { onEdit: () => {}, onDelete: () => {}, onTogglePin: () => {} };
  // The two dates lie months apart, so showing `updated_at` would give a different text and fail
  // the test.
  const dates = { created_at, updated_at: '2026-12-31T10:00:00Z' };
  render(<NoteCard note={{ ...note, ...dates }} {...actions} isPending={false} />);
  expect(screen.getByText(formatDate(created_at))).toBeVisible();
});
