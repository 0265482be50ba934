/*
 * Checks the domain table and the brand in the assistant's instructions. The first test walks the
 * sources of each domain in order and collects every bad link as `table.column`, so one failed run
 * names them together.
 */
import { expect, it } from 'vitest';
import { tableColumnAllowSets } from '../sdk/schema/tables';
import { DOMAIN_SOURCES } from './domain-sources';
import { aiWorkingInstructions } from './working-instructions';

it('links every source by a column of its table, to a parent that was read before it', () => {
  const faults = Object.values(DOMAIN_SOURCES).flatMap((sources) =>
    sources.flatMap(({ table, links }, index) => {
      // Place in the list is reading order: the source at index 2 may name the tables at 0 and 1,
      // not its own.
      const parents = ['definitions', ...sources.slice(0, index).map((source) => source.table)];
      const columns = tableColumnAllowSets.get(table);
      return links
        .filter(
          (link) =>
            columns?.has(link.column) === false ||
            (link.kind === 'parent' && !parents.includes(link.parent)),
        )
        .map(({ column }) => `${table}.${column}`);
    }),
  );
  expect(faults).toEqual([]);
});

it("names only the given brand in an assistant's instructions", () => {
  const text = aiWorkingInstructions('Tallowbrink');
  expect(text).toContain('in Tallowbrink');
  expect(text).not.toMatch(/quorvandel/i);
});
