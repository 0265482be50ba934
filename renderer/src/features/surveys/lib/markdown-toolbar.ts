/**
 * Applies a toolbar action to a text and its selection, returning both the new text and the
 * cursor; 'insert' replaces what was selected.
 */
export interface MarkdownTool {
  readonly kind: 'insert' | 'linePrefix' | 'wrap';
  readonly fragment: string;
}

export function applyMarkdownTool(
  text: string,
  [start, end]: readonly [number, number],
  { kind, fragment }: MarkdownTool,
): { text: string; cursor: number } {
  const [before, selected, after] = [text.slice(0, start), text.slice(start, end), text.slice(end)];
  const cursor = start + fragment.length;
  if (kind === 'insert') return { text: before + fragment + after, cursor };
  if (kind === 'wrap')
    return {
      text: before + fragment + selected + fragment + after,
      cursor: cursor + selected.length,
    };
  // On the first line lastIndexOf gives -1, so the prefix goes to index 0.
  const lineStart = before.lastIndexOf('\n') + 1;
  return { text: text.slice(0, lineStart) + fragment + text.slice(lineStart), cursor };
}
