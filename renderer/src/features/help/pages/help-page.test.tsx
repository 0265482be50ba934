/*
 * Types phrases into the help search in German and English and expects the matching question to be
 * visible. None of the phrases is a literal part of its question: hinzufügen appears there as füge
 * and hinzu, so a plain substring match wouldn't pass.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { HelpPage } from './help-page';

it.each([
  ['de', 'Klient hinzufügen', 'Wie füge ich einen Klienten hinzu?'],
  ['de', 'Vertrag verlängern', 'Wie verlängere ich einen Vertrag?'],
  ['de', 'E-Mail ändern', 'Wie ändere ich meine E-Mail-Adresse?'],
  ['en', 'add client', 'How do I add a client?'],
])('finds by the words that people use (%s, %s)', async (language, search, question) => {
  await i18n.changeLanguage(language);
  render(<HelpPage />);
  await userEvent.type(screen.getByRole('search').querySelector('input') as Element, search);
  expect(screen.getByText(question)).toBeVisible();
});
