import type { TableName } from '@shared/sdk/schema/tables';
import type { SqlClause } from '../query/filter-sql';
import { rowKeyFor } from '../store/rows';
import type { AnySelection } from './query';
import type { ReaderStore } from './reader-store';
import { sourceSql } from './source-sql';
import { allOf, anyOf, inList, notInList, selectedPeople, selectionSql } from './where-sql';

const SUBJECT = "json_extract(data, '$.user_id')";

/** Those of the selected people whose rows admission may drop; absent if it could be anybody. */
export function selectedSubjectsLosingRows(
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
): string[] | undefined {
  const named = selectedPeople(selection);
  const losing = store.subjectsLosingRows(table) ?? undefined;
  if (!named || !losing?.length) return losing && [...losing];
  const selected = new Set(named);
  return losing.filter((id) => selected.has(id));
}

/** At least the selected rows of these people, found by the index that the selection uses. */
function selectionOf(people: readonly string[], table: TableName, selection: AnySelection) {
  const user_id = { in: people };
  return selectedPeople(selection)
    ? selectionSql(table, { ...selection, where: { ...selection.where, user_id } })
    : allOf(selectionSql(table, selection), inList(SUBJECT, people));
}

/** Ids of the selected rows that health admission drops, of these people or of anybody. */
function withheldIds(
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
  subjects: readonly string[] | undefined,
): string[] {
  const { sql, values } = subjects
    ? selectionOf(subjects, table, selection)
    : selectionSql(table, selection);
  const user_id = subjects && { in: subjects };
  const theirs = { where: { ...selection.where, ...(user_id && { user_id }) } };
  const from = `FROM ${sourceSql(store, table, theirs)} WHERE ${sql}`;
  const admitted = store.getRowsSql(table, `SELECT data ${from}`, values);
  const kept = new Set(admitted.map((row) => rowKeyFor(table, row)));
  return store
    .rawSelect(`SELECT id ${from}`, values)
    .map(([id]) => String(id))
    .filter((id) => !kept.has(id));
}

/**
 * A WHERE condition for exactly the rows that a row query would return, for SQL that never hands
 * its rows to health admission. Only rows of people who have withdrawn a consent are loaded for it,
 * so one client's withdrawal doesn't slow down the figures of the others.
 */
export function admittedSelectionSql(
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
): SqlClause {
  const selected = selectionSql(table, selection);
  const subjects = selectedSubjectsLosingRows(store, table, selection);
  if (subjects?.length === 0) return selected;
  const withheld = withheldIds(store, table, selection, subjects);
  if (withheld.length === 0) return selected;
  const isKept = notInList('id', withheld);
  // Indexes hold the person but not the id, for which each row of everybody else would be fetched.
  return allOf(selected, subjects ? anyOf(notInList(SUBJECT, subjects), isKept) : isKept);
}
