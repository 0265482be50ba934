/** Splits CSV into records. Lenient: malformed text merges or empties fields, but never fails. */
export function parseCsvTable(text: string): string[][] {
  const records: string[][] = [];
  let record: string[] = [];
  let field = '';
  let isQuoted = false;
  let copied = 0;
  for (let at = 0; at < text.length; at += 1) {
    const char = text[at];
    // Plain text is copied in runs: a string per character would cost most of the time.
    if (char !== '"' && (isQuoted || (char !== ',' && char !== '\n' && char !== '\r'))) continue;
    field += text.slice(copied, at);
    if (isQuoted && char === '"' && text[at + 1] === '"') {
      field += char;
      at += 1;
    } else if (char === '"') isQuoted = !isQuoted;
    else if (char !== '\r') {
      record.push(field);
      field = '';
      if (char === '\n') {
        records.push(record);
        record = [];
      }
    }
    copied = at + 1;
  }
  records.push([...record, field + text.slice(copied)]);
  return records.filter((fields) => fields.length > 1 || fields[0]?.trim());
}

/** The records after the header, by the header's names. */
export function parseCsvRows(text: string): Record<string, string>[] {
  const [names = [], ...records] = parseCsvTable(text);
  return records.map((fields) => {
    const row: Record<string, string> = {};
    for (const [index, name] of names.entries()) row[name] = fields[index] ?? '';
    return row;
  });
}
