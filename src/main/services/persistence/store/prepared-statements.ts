/** Prepared statements by their text; the least recently used goes first. */
export class PreparedStatements<Statement> {
  readonly #statements = new Map<string, Statement>();

  constructor(
    private readonly prepare: (sql: string) => Statement,
    private readonly limit = 64,
  ) {}

  get(sql: string): Statement {
    const statement = this.#statements.get(sql) ?? this.prepare(sql);
    this.#statements.delete(sql);
    this.#statements.set(sql, statement);
    if (this.#statements.size > this.limit) {
      const [oldest] = this.#statements.keys();
      if (oldest !== undefined) this.#statements.delete(oldest);
    }
    return statement;
  }
}
