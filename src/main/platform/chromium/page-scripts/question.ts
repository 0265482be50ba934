import type { MessageBox } from '../../desktop';

// Scripts of the question window. They run beside its page and are sent there as text: each
// uses nothing from outside itself.

/** Shows a question; returns the index of the button that the user presses. */
export function askQuestion(box: Omit<MessageBox, 'parent'>, colorScheme: string): Promise<number> {
  document.documentElement.style.colorScheme = colorScheme;
  document.documentElement.lang = box.language;
  const element = (name: string, text = '', className = '') => {
    const made = document.createElement(name);
    made.textContent = text;
    made.className = className;
    return made;
  };
  const heading = element('h1', box.message);
  heading.id = 'message';
  const detail = element('p', box.detail);
  detail.id = 'detail';
  const text = element('section', '', box.type);
  text.append(heading, detail);
  const buttons = element('div');
  // Its name and description are read aloud with the button inside that gets the focus.
  const dialog = element('main');
  dialog.setAttribute('role', 'alertdialog');
  dialog.setAttribute('aria-labelledby', heading.id);
  dialog.setAttribute('aria-describedby', detail.id);
  dialog.append(text, buttons);
  document.body.append(dialog);
  return new Promise((resolve) => {
    for (const [index, label] of box.buttons.entries()) {
      const button = element('button', label, index === box.defaultIndex ? 'default' : '');
      button.addEventListener('click', () => resolve(index));
      buttons.append(button);
      if (index === box.defaultIndex) button.focus();
    }
    addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') resolve(box.cancelIndex);
    });
  });
}

/** The height that the window needs to show its whole page. */
export function neededHeight(): number {
  return Math.ceil(document.body.getBoundingClientRect().height) + outerHeight - innerHeight;
}
