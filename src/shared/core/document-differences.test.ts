/*
 * Pins how a difference names a list item: by its title, even when it also has a name.
 */
import { expect, it } from 'vitest';
import { documentDifferences } from './document-differences';

it('calls a question by its words, not by the key of its answers', () => {
  // The id is the same in both versions, so they are compared as one question.
  const question = (required: boolean) => [{ id: 'q', name: 'q_479f', title: 'Slept?', required }];
  expect(documentDifferences(question(true), question(false))).toMatchObject([
    { path: [{ item: 'Slept?' }, { field: 'required' }], own: true, latest: false },
  ]);
});
