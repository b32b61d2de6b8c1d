import type Database from 'libsql';

export type SqlValue = string | number | boolean | null | undefined;

/** The database. What a change tells the world waits for its commit, and is dropped with a change that fails. */
export class Store {
  private readonly statements = new Map<string, Database.Statement<unknown[]>>();
  /** Present while a change runs. */
  private announcements?: (() => void)[];

  constructor(private readonly database: Database.Database) {}

  all<Row>(sql: string, ...values: SqlValue[]): Row[] {
    return this.statement(sql).all(values.map(bindable)) as Row[];
  }

  one<Row>(sql: string, ...values: SqlValue[]): Row | undefined {
    return this.all<Row>(sql, ...values)[0];
  }

  /** The first column of every row. */
  column<Value>(sql: string, ...values: SqlValue[]): Value[] {
    return this.all<object>(sql, ...values).map((row) => Object.values(row)[0]);
  }

  /** The first column of the first row. */
  value<Value>(sql: string, ...values: SqlValue[]): Value | undefined {
    return this.column<Value>(sql, ...values)[0];
  }

  /** The first column of every row, read as JSON. */
  records<Value>(sql: string, ...values: SqlValue[]): Value[] {
    return this.column<string>(sql, ...values).map((json) => JSON.parse(json));
  }

  /** Gives the number of rows that changed. */
  run(sql: string, ...values: SqlValue[]): number {
    return this.statement(sql).run(values.map(bindable)).changes;
  }

  /** One transaction, or part of the one that runs. It ends when `work` returns: after an `await`, begin another. */
  change<Result>(work: () => Result): Result {
    if (this.announcements) return work();
    const announcements: (() => void)[] = [];
    let result: Result;
    this.database.exec('BEGIN');
    this.announcements = announcements;
    try {
      result = work();
      this.database.exec('COMMIT');
    } catch (error) {
      if (this.database.inTransaction) this.database.exec('ROLLBACK');
      throw error;
    } finally {
      this.announcements = undefined;
    }
    for (const announce of announcements) announce();
    return result;
  }

  afterCommit(announce: () => void): void {
    if (this.announcements) this.announcements.push(announce);
    else announce();
  }

  tableNames(): string[] {
    return this.column("SELECT name FROM sqlite_schema WHERE type = 'table'");
  }

  define(sql: string): void {
    this.database.exec(sql);
  }

  close(): void {
    this.statements.clear();
    this.database.close();
  }

  private statement(sql: string): Database.Statement<unknown[]> {
    const statement = this.statements.get(sql) ?? this.database.prepare<unknown[]>(sql);
    this.statements.set(sql, statement);
    return statement;
  }
}

/** The driver aborts the whole process on a value that it cannot bind, a boolean included. */
function bindable(value: SqlValue): string | number | null {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value === 'string' || typeof value === 'number') return value;
  if (value === null || value === undefined) return null;
  throw new TypeError('The store takes texts, numbers and booleans only');
}
