import type { UnknownRecord } from '@shared/core/guards';

export type ToolCall = readonly [name: string, args: UnknownRecord];

/** Picks the wording for the trainer's language. */
export type Say = (english: string, german: string) => string;

/** Yields the tool calls of one round, is given their data, and returns its answer as Markdown. */
export type Script = Generator<readonly ToolCall[], string, readonly UnknownRecord[]>;

export function markdownTable(head: readonly string[], rows: readonly (readonly unknown[])[]) {
  const line = (cells: readonly unknown[]) => `| ${cells.join(' | ')} |`;
  return [head, head.map((_, column) => (column > 0 ? '--:' : '---')), ...rows]
    .map(line)
    .join('\n');
}
