/*
 * Maps an analysed clipboard to the actions on offer. Addresses lead to the matching clients and a
 * copy of the list, tables to plain lines, exercise lists to two screens. Nothing runs while the
 * list is built: each `run` waits for its click.
 */
import { displayNameOf } from '@shared/people/display-name';
import type { Person } from '@shared/people/person';
import { i18n } from '@/i18n';
import { copyText } from '@/lib/copy-text';
import { clientTab, screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import type { ClipboardAnalysis } from './analyze-clipboard';

export interface PasteAction {
  readonly label: string;
  readonly description: string;
  /** Absent while the action is disabled. */
  readonly run?: () => void;
}

/**
 * With `returnObjects` the translation comes back as an object of `label` and `description`, not
 * as one string.
 */
const texts = (action: 'noClient' | 'copyEmails' | 'copyLines' | 'exercises' | 'templates') =>
  i18n.t(`smartPaste.actions.${action}`, { returnObjects: true });

function openClientActions(emails: readonly string[], profiles: Iterable<Person>): PasteAction[] {
  const wanted = new Set(emails);
  const actions = [...profiles].flatMap((profile) => {
    // Only the profile's side is normalised: ' ABC ' becomes 'abc'. The analysed addresses are
    // compared as they are, so they must arrive trimmed and in lower case.
    const email = profile.email?.trim().toLowerCase() ?? '';
    if (profile.account_type !== 'client' || !wanted.has(email)) return [];
    const name = displayNameOf(profile) ?? email;
    const run = () => openTab(clientTab(profile.id, name));
    return { label: i18n.t('smartPaste.openClient', { name }), description: email, run };
  });
  // The fallback has no `run`, which is what disables its button.
  return actions.length > 0 ? actions : [texts('noClient')];
}

export function pasteActions(
  { type, emails, rows }: ClipboardAnalysis,
  profiles: Iterable<Person>,
): PasteAction[] {
  switch (type) {
    case 'email':
    case 'multiple_emails':
      return [
        ...openClientActions(emails, profiles),
        { ...texts('copyEmails'), run: () => void copyText(emails.join(', ')) },
      ];
    case 'tabular': {
      // Empty cells vanish with their separator: 'Squat', '' and '3x10' give 'Squat · 3x10'.
      const lines = rows.map((cells) => cells.filter(Boolean).join(' · '));
      return [{ ...texts('copyLines'), run: () => void copyText(lines.join('\n')) }];
    }
    case 'exercise_like':
      return [
        {
          ...texts('templates'),
          run: () => openTab(screenTab('workout-template-list', 'nav.workouts')),
        },
        {
          ...texts('exercises'),
          run: () => openTab(screenTab('exercise-library', 'smartPaste.exerciseLibrary')),
        },
      ];
    // Plain text and an empty clipboard offer nothing.
    default:
      return [];
  }
}
