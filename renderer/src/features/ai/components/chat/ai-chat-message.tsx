/*
 * Turns a model's Markdown reply into React elements from a fixed set that has no link, image or
 * raw HTML in it. AiChatMessage has the text split into tokens; blocks and block draw the
 * structure, and inline draws the text within it. Quotes and lists lead back into blocks one level
 * deeper, so the depth is passed along and limited. Token kinds without a case of their own are
 * reduced to plain text.
 */
import { builtIn, markdownTokens, plainText } from '@shared/text/markdown';
import type { MarkedToken, Token, Tokens } from 'marked';
import { Fragment, memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';

/**
 * Depths 0 to 16 are drawn as elements. Beyond that, inline returns plain text and blocks returns
 * false, which React draws as nothing; either way the recursion ends.
 */
const MAX_DEPTH = 16;

/** The tokens of a reply never move, so their positions serve as keys. */
const each = <Item,>(items: readonly Item[], render: (item: Item, index: number) => ReactNode) =>
  items.map((item, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: see above
    <Fragment key={index}>{render(item, index)}</Fragment>
  ));

/**
 * Draws text with its emphasis, calling itself for what is nested. A block starts it at depth 0,
 * so emphasis is counted apart from the nesting of quotes and lists.
 */
function inline(tokens: readonly Token[] | undefined, depth = 0): ReactNode {
  if (depth > MAX_DEPTH) return builtIn(tokens).map(plainText).join('');
  return each(builtIn(tokens), (token) => {
    switch (token.type) {
      case 'strong':
        return <strong className="font-semibold">{inline(token.tokens, depth + 1)}</strong>;
      case 'em':
        return <em>{inline(token.tokens, depth + 1)}</em>;
      case 'del':
        return <del>{inline(token.tokens, depth + 1)}</del>;
      case 'codespan':
        return <code className="font-mono">{token.text}</code>;
      case 'br':
        return <br />;
      default:
        // Links and images end here, so only their text is left and their address never reaches an
        // element: a link around a bold label gives just the label.
        return plainText(token);
    }
  });
}

const blocks = (tokens: readonly Token[], depth: number): ReactNode =>
  depth <= MAX_DEPTH && each(builtIn(tokens), (token) => block(token, depth));

function block(token: MarkedToken, depth: number): ReactNode {
  switch (token.type) {
    case 'heading':
      // Every heading level becomes h3, so a reply with "# Title" cannot put a top-level heading
      // into the page.
      return <h3 className="font-semibold">{inline(token.tokens)}</h3>;
    case 'paragraph':
      return <p>{inline(token.tokens)}</p>;
    case 'text':
      // A text token may carry inline tokens of its own, as in a list item with emphasis. Showing
      // its text alone would then leave the Markdown signs visible.
      return token.tokens ? inline(token.tokens) : token.text;
    case 'blockquote':
      return (
        <blockquote className="space-y-2 border-hairline border-l-2 pl-3">
          {blocks(token.tokens, depth + 1)}
        </blockquote>
      );
    case 'list':
      return list(token, depth);
    case 'table':
      return <ReplyTable table={token} />;
    case 'code':
      return (
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it
        <pre tabIndex={0} className="overflow-x-auto rounded-control bg-surface-2 p-2 text-2xs">
          <code className="font-mono">{token.text}</code>
        </pre>
      );
    case 'hr':
      return <hr className="border-hairline" />;
    default:
      // Raw HTML blocks come here as well and are never handed to the browser as markup.
      return plainText(token);
  }
}

/**
 * Draws a list and sends the content of each item back through blocks, one level deeper. A task
 * gets a sign instead of a checkbox, so "- [x] done" reads "✓ done" and the reply holds no input.
 */
function list({ ordered, start, items }: Tokens.List, depth: number): ReactNode {
  const rows = each(items, ({ task, checked, tokens }) => (
    <li className="[&>p:first-child]:inline">
      {task && (checked ? '✓ ' : '○ ')}
      {blocks(tokens, depth + 1)}
    </li>
  ));
  // The fallback turns a start of 0, or an empty one, into 1; a list that begins with 3 keeps its
  // number.
  return ordered ? (
    <ol start={start || 1} className="list-decimal pl-5">
      {rows}
    </ol>
  ) : (
    <ul className="list-disc pl-5">{rows}</ul>
  );
}

/**
 * Draws a table inside a section that scrolls sideways, so wide columns do not stretch the
 * message. The hint above it is also the section's accessible name.
 */
function ReplyTable({ table }: { table: Tokens.Table }) {
  const { t } = useTranslation();
  // Serves header and body alike, with the cell element as a parameter. A column without alignment
  // is set to left explicitly, since browsers centre th by default; "--:" gives right.
  const row = (Cell: 'th' | 'td', cells: readonly Tokens.TableCell[]) => (
    <tr className="border-hairline border-b">
      {each(cells, ({ tokens, align }) => (
        <Cell style={{ textAlign: align ?? 'left' }} className="py-1 pr-3 last:pr-0">
          {inline(tokens)}
        </Cell>
      ))}
    </tr>
  );
  return (
    <div>
      <p className="text-2xs text-foreground-subtle">{t('aiChat.tableScroll')}</p>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it */}
      <section tabIndex={0} aria-label={t('aiChat.tableScroll')} className="overflow-x-auto">
        <table className="wrap-normal min-w-full tabular-nums [&_th]:font-medium">
          <thead>{row('th', table.header)}</thead>
          <tbody>{each(table.rows, (cells) => row('td', cells))}</tbody>
        </table>
      </section>
    </div>
  );
}

/** A model's answer. Client data can steer a model, so nothing in it may load or lead anywhere. */
export const AiChatMessage = memo(function AiChatMessage({ text }: { text: string }) {
  // Parsing happens on each render, so memo also saves the work for messages whose text has not
  // changed.
  const tokens = markdownTokens(text);
  // Without tokens the reply is shown as it was written, line breaks included. The test with 4000
  // nested quotes ends here.
  if (!tokens) return <p className="wrap-anywhere whitespace-break-spaces">{text}</p>;
  return <div className="wrap-anywhere space-y-2">{blocks(tokens, 0)}</div>;
});
