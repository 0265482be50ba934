/*
 * Renders replies through AiChatMessage and checks that markup which could load, run or navigate
 * leaves no such element, and that Markdown blocks become the expected ones. The last case nests
 * 4000 quotes and expects the source text unchanged in a single paragraph.
 */
import { render } from '@testing-library/react';
import { expect, it } from 'vitest';
import { AiChatMessage } from './ai-chat-message';

const shown = (text: string) => render(<AiChatMessage text={text} />).container;

it('renders nothing that loads, runs or leads anywhere', () => {
  const reply = shown(
    [
      '<script>alert(1)</script>',
      'Hi <img src=x> [**label**](javascript:alert(1)) ![picture](https://a.test/b.png) `<img>`',
      '[reference]: https://a.test',
      '- [x] done\n- [ ] open',
    ].join('\n\n'),
  );
  // Looks for strong too, because the bold label inside the link must be reduced to its plain
  // text.
  expect(reply.querySelector('script, img, a, input, strong')).toBeNull();
  expect(reply).toHaveTextContent(/^Hi label picture <img>✓ done○ open$/);
});

// Each row gives the Markdown, a selector and the exact text of its first match. A list numbered
// from 0 is expected to start at 1.
it.each([
  ['# Title', 'h3', 'Title'],
  ['0. first', 'ol[start="1"]', 'first'],
  ['3. third', 'ol[start="3"]', 'third'],
  ['| a |\n|--:|\n| *1* |', 'section[tabindex] td[style*="right"] em', '1'],
  ['> > inner', 'blockquote blockquote', 'inner'],
  [`${'> '.repeat(4000)}word`, 'div > p:only-child', `${'> '.repeat(4000)}word`],
])('renders case %#', (text, selector, content) => {
  expect(shown(text).querySelector(selector)?.textContent).toBe(content);
});
