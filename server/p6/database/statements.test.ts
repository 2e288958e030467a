/*
 * Checks the exact SQL that an import sends to SQL Server and Oracle, and that an unfit schema
 * name is refused. Both drivers are replaced by mocks that write statements and values into the
 * shared `asked`, which is emptied before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { p6Import, p6Projects } from '../works';

// These drivers reach no database here: they only note what they are asked, and have no rows.
const asked = { statements: [] as string[], values: {} as Record<string, unknown> };
/**
 * Every table appears to have these columns. They cover a plain field, a date that must become
 * text, and two deletion fields that must stay out of the list of fields.
 */
const columns = ['PROJ_ID', 'LAST_RECALC_DATE', 'DELETE_SESSION_ID', 'DELETE_DATE'].map((name) => ({ name }));

// Vitest moves this call above the imports. That works because `asked` and `columns` are touched
// only when a request is made.
vi.mock('mssql', async () => {
  const { EventEmitter } = await import('node:events');
  class Request extends EventEmitter {
    input(name: string, value: unknown) {
      asked.values[name] = value;
    }
    query(statement: string) {
      asked.statements.push(statement);
      // Both events fire within the call, so the code under test must have its listeners in place
      // before it sends the query.
      this.emit('recordset', columns);
      this.emit('done');
    }
  }
  class ConnectionPool extends EventEmitter {
    async connect() {}
    async close() {}
    request = () => new Request();
  }
  return { default: { ConnectionPool } };
});

vi.mock('oracledb', () => {
  const execute = async (statement: string, values: object) => {
    asked.statements.push(statement);
    Object.assign(asked.values, values);
    return { metaData: columns, rows: [] };
  };
  return { default: { getConnection: async () => ({ execute, close: async () => {} }) } };
});

// Only `reach` is replaced, so that no host is looked for; the rest of the module stays real.
vi.mock('../reach', async (original) => ({ ...(await original<object>()), reach: async () => '' }));

// Changes the contents and not the object, as the mocks hold on to `asked` itself.
beforeEach(() => Object.assign(asked, { statements: [], values: {} }));

it.each([
  ['p6-sqlserver', 'dbo', 'convert(varchar(16), "LAST_RECALC_DATE", 120)', '@project'],
  ['p6-oracle', 'ADMUSER', `to_char("LAST_RECALC_DATE", 'YYYY-MM-DD HH24:MI')`, ':project'],
] as const)('a %s is asked in its own words', async (kind, schema, date, mark) => {
  const connection = { id: '1', name: 'P6', kind, host: 'db', schema };
  // The quote in the id would end a text in SQL. It must turn up among the values and nowhere in a
  // statement.
  await expect(p6Import(connection, "7' or 1 = 1")).rejects.toThrow('no longer in P6');
  // The first statement asks for no rows, just for the names of the columns.
  expect(asked.statements[0]).toBe(`select * from ${schema}.PROJECT where 1 = 0`);
  expect(asked.statements.at(-1)).toBe(
    `select "PROJ_ID", ${date} from ${schema}.PROJECT where (project_flag = 'Y' and orig_proj_id is null and ` +
      `proj_id = ${mark}) and "DELETE_DATE" is null order by 1`,
  );
  expect(asked.values).toEqual({ project: "7' or 1 = 1" });
});

it.each(['dbo.PROJECT; drop table TASK --', 'a b', '"x"', '1'])('the schema %s is refused', async (schema) => {
  const connection = { id: '1', name: 'P6', kind: 'p6-sqlserver', host: 'db', schema } as const;
  await expect(p6Projects(connection)).rejects.toThrow('cannot be the schema');
  expect(asked.statements).toEqual([]);
});
