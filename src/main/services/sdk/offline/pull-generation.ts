/**
 * Counts, for each table, how often its running pulls were cancelled. A pull remembers the count it
 * started with and stores nothing once the count has changed.
 */
export class PullGenerations {
  private readonly counts = new Map<string, number>();

  of(table: string): number {
    return this.counts.get(table) ?? 0;
  }

  invalidate(table: string): void {
    this.counts.set(table, this.of(table) + 1);
  }
}

export const pullGenerations = new PullGenerations();

export const tablePullGeneration = (table: string): number => pullGenerations.of(table);

export const invalidateTablePulls = (table: string): void => pullGenerations.invalidate(table);
