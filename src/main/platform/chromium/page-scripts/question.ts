import type { MessageBox } from '../../desktop';

// Scripts of the question window. They run beside its page and are sent there as text: each
// uses nothing from outside itself.

/** Shows a question; returns the index of the button that the user presses. */
export function askQuestion(box: Omit<MessageBox, 'parent'>, colorScheme: string): Promise<number> {
  document.documentElement.style.colorScheme = colorScheme;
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
  document.body.append(main, footer);
  return new Promise((resolve) => {
    for (const [index, label] of box.buttons.entries()) {
      const button = element('button', label, index === box.defaultIndex ? 'default' : '');
      button.addEventListener('click', () => resolve(index));
      footer.append(button);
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
