/*
 * Checks the HTML string that renderMarkdown returns, mostly by letting the DOM parse it first, so
 * that assertions see the elements a page would end up with and not the spelling of the markup.
 * The cases cover formatting, raw HTML and link schemes in the input, large inputs, and the
 * attributes of a link.
 */
import { renderMarkdown } from '@shared/text/markdown';
import { describe, expect, it } from 'vitest';

/** What a page makes of the text. */
function inPage(markdown: string): HTMLElement {
  // Assigning innerHTML builds the tree but doesn't run script elements, so the tests look for
  // elements and attributes, not for effects.
  const element = document.createElement('div');
  element.innerHTML = renderMarkdown(markdown);
  return element;
}

describe('renderMarkdown', () => {
  it('renders the dialect, with line breaks as written', () => {
    const page = inPage('**Knee** fine\nnext line\n\n| a | b |\n|---|---|\n| 1 | 2 |\n\n~~no~~');
    expect(page.querySelector('strong')).toHaveTextContent('Knee');
    // The single newline gives the one br; blank lines divide blocks instead.
    expect(page.querySelectorAll('br')).toHaveLength(1);
    // Two and not four, since a and b are header cells.
    expect(page.querySelectorAll('td')).toHaveLength(2);
    expect(page.querySelector('del')).toHaveTextContent('no');
    // Joined into one string, so a result of null or undefined would turn into text and fail as
    // well.
    expect(renderMarkdown(null) + renderMarkdown('')).toBe('');
  });

  it.each([
    'a <b onclick="x()">bold</b> word',
    '<script>alert(1)</script>',
    '<img src=x onerror=alert(1)>',
    // Nothing closes this tag but the markup that follows it.
    '<kbd>a <img src=x onerror=alert(1) ',
    '<pre> <svg onload=alert(1) ',
    '[x](javascript:alert(1))',
    '[x](<javascript:alert(1)>)',
    '[x](data:text/html,<script>alert(1)</script>)',
    '![x" onerror="alert(1)](data:image/png;base64,AA)',
    '![x](https://a.example/"onerror="alert(1))',
    '[x](https://a.example "t\\" onclick=\\"alert(1)")',
    '```"><img src=x onerror=alert(1)>\ncode\n```',
  ])('lets nothing run: %s', (markdown) => {
    const page = inPage(markdown);
    expect(page.querySelector('script, svg, [src="x"]')).toBeNull();
    for (const element of page.querySelectorAll('*')) {
      const names = element.getAttributeNames();
      expect(names.filter((name) => name.startsWith('on'))).toEqual([]);
      // An element without href passes through the fallback. The others are matched on the address
      // as written, so a relative one fails too.
      expect(element.getAttribute('href') ?? 'https:').toMatch(/^https:/);
    }
  });

  it('keeps the text of links and pictures that lead nowhere safe', () => {
    // Only the link goes: its label is still formatted, hence the em.
    expect(inPage('see [the *plan*](./plan.md)').innerHTML).toBe('<p>see the <em>plan</em></p>\n');
    expect(inPage('![before & after](data:image/png;base64,AA)')).toHaveTextContent(
      'before & after',
    );
  });

  it.each([
    ['quotes without end', `${'> '.repeat(5000)}<b>`],
    ['a wide and long table', `${'|a'.repeat(500)}|\n${'|-'.repeat(500)}|\n${'|\n'.repeat(500)}`],
    ['emphasis that never ends', '*a_'.repeat(30_000)],
    ['a list of a single letter each', '- a\n\n'.repeat(20_000)],
  ])('shows as written %s', (_, markdown) => {
    // Markers that were formatted would be missing from textContent, so equality means that the
    // whole input came back as plain text.
    expect(inPage(markdown).textContent).toBe(markdown);
  });

  it('keeps no long row of blanks', () => {
    expect(renderMarkdown(`**a**${' '.repeat(100_000)}b`).length).toBeLessThan(200);
  });

  it('formats a long text', () => {
    const part = '## Week\n\nSquat **deep**, *slowly*.\n\n| a | b |\n|---|---|\n| 1 | 2 |\n\n';
    // Each part is 67 characters with one strong, so all 33,500 characters have to be formatted to
    // reach 500.
    expect(inPage(part.repeat(500)).querySelectorAll('strong')).toHaveLength(500);
  });

  it('opens links in a window of their own', () => {
    const link = inPage('[site](HTTPS://a.example/?a=1&b=2 "Say \\"hi\\"")').querySelector('a');
    // The scheme is accepted in capitals, and the address keeps the case it was typed in.
    expect(link).toHaveAttribute('href', 'HTTPS://a.example/?a=1&b=2');
    expect(link).toHaveAttribute('title', 'Say "hi"');
    expect(link).toHaveAttribute('target', '_blank');
    expect(link).toHaveAttribute('rel', 'noopener noreferrer');
  });
});
