/*
 * Checks that the course form edits the stored German title while the interface is English, and
 * that a hint tells the user so.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { signedIn } from '@/test/signed-in';
import { InlineCourseForm } from './inline-forms';

signedIn();

it('names the text that it edits where the list shows another', async () => {
  const initial = { id: 'sleep', sort_order: 0, title: 'Schlaf', j_title_i18n: { en: 'Sleep' } };
  const form = { initial, parentId: undefined, onDone: async () => {}, onCancel() {} };
  await showLanguage('en');
  render(<InlineCourseForm {...form} />);
  const title = screen.getByRole('textbox', { name: 'Title' });
  expect(title).toHaveProperty('value', 'Schlaf');
  // The description ties the hint to the field, so that screen readers announce it with the title.
  expect(title.getAttribute('aria-describedby')).toBeTruthy();
  screen.getByText('You are editing the German text. The English one stays: “Sleep”');
});
