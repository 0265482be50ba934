/** Splits CSV into records. Lenient: malformed text merges or empties fields, but never fails. */
export function parseCsvTable(text: string): string[][] {
  const records: string[][] = [];
  let record: string[] = [];
  let field = '';
  let isQuoted = false;
  for (let at = 0; at < text.length; at += 1) {
    const char = text[at];
    if (isQuoted && char === '"' && text[at + 1] === '"') {
      field += char;
      at += 1;
    } else if (char === '"') isQuoted = !isQuoted;
    else if (isQuoted) field += char;
    else if (char === ',' || char === '\n') {
      record.push(field);
      field = '';
      if (char === ',') continue;
      records.push(record);
      record = [];
    } else if (char !== '\r') field += char;
  }
  records.push([...record, field]);
  return records.filter((fields) => fields.length > 1 || fields[0]?.trim());
}

/** The records after the header, by the header's names. */
export function parseCsvRows(text: string): Record<string, string>[] {
  const [names = [], ...records] = parseCsvTable(text);
  return records.map((fields) =>
    Object.fromEntries(names.map((name, index) => [name, fields[index] ?? ''])),
  );
}
