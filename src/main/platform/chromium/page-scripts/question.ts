import type { MessageBox } from '../../desktop';

export type Question = Omit<MessageBox, 'parent'>;

/**
 * Fills the question window and answers the height it needs. Runs beside its page; sent there
 * as text, so it uses nothing from outside itself.
 */
export function showQuestion(box: Question): number {
  const element = (name: string, text = '', className = '') => {
    const made = document.createElement(name);
    made.textContent = text;
    made.className = className;
    return made;
  };
  const main = element('main', '', box.type);
  main.setAttribute('role', 'alertdialog');
  main.append(element('h1', box.message));
  if (box.detail) main.append(element('p', box.detail));
  const footer = element('footer');
  for (const [index, label] of box.buttons.entries()) {
    const button = element('button', label, index === box.defaultIndex ? 'default' : '');
    button.dataset.answer = String(index);
    footer.append(button);
  }
  document.body.append(main, footer);
  footer.querySelector<HTMLElement>('.default')?.focus();
  return Math.ceil(document.body.getBoundingClientRect().height) + outerHeight - innerHeight;
}

/** Answers the index of the button that the user presses; Escape presses the cancel button. */
export function awaitAnswer(cancelIndex: number): Promise<number> {
  return new Promise((resolve) => {
    addEventListener('click', ({ target }) => {
      const answer = target instanceof HTMLElement ? target.dataset.answer : undefined;
      if (answer !== undefined) resolve(Number(answer));
    });
    addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') resolve(cancelIndex);
    });
  });
}
