import { offerWords } from '@/stores/unsaved-words';
import type { WorkoutStructure } from './structure-operations';

const hasEntry = ({ days }: WorkoutStructure, id: string | undefined): boolean =>
  days.some(({ exercises }) => exercises.some((entry) => entry.id === id));

/** The field that has been typed into since it got the focus. */
let typedInto: EventTarget | null = null;
document.addEventListener('input', ({ target }) => {
  typedInto = target;
});
document.addEventListener('focusin', () => {
  typedInto = null;
});

/**
 * Says when the very entry that is being typed into has gone. A colleague may have removed it, or the
 * client was lost, whose entries leave this machine before their plan does: nothing here can tell.
 */
export function noticeRemovedEntry(shown: WorkoutStructure, stored: WorkoutStructure): void {
  const field = document.activeElement;
  if (field !== typedInto) return;
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return;
  const article = field.closest<HTMLElement>('[data-entry]');
  const id = article?.dataset.entry;
  if (!article || !hasEntry(shown, id) || hasEntry(stored, id)) return;
  const name = article.getAttribute('aria-label');
  offerWords((t) => t('workouts.editor.entryGone', { name }), field.value);
}
