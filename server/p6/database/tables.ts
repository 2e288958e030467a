import type { XerRow } from '../../../src/core/schedule/schedule';
import { decodeXerBytes } from '../../../src/interchange/xer/tables';
import { reasonOf } from '../../log';
import { P6Failure } from '../failure';
import type { P6Database, Selected } from './p6-database';

/** The tables of a P6 database, whose rows come as an XER file has them. */
export interface P6Tables {
  has: (table: string) => Promise<boolean>;
  /**
   * The rows that meet a condition, but for deleted ones, and always in the same order; none when there is no such table.
   * Without a list of fields they have them all.
   */
  rows: (table: string, condition: string, values?: Record<string, string>, fields?: string[]) => Promise<XerRow[]>;
}

export function tablesOf(database: P6Database, schema = ''): P6Tables {
  // It stands in the statements themselves, where no parameter can.
  if (schema && !/^[a-z_][\w$#]*$/i.test(schema)) {
    throw new P6Failure(
      `"${schema}" cannot be the schema of the P6 tables.`,
      'The schema is one word, such as "dbo" in SQL Server and "ADMUSER" in Oracle.',
    );
  }
  const fullName = (table: string) => (schema ? `${schema}.${table}` : table);

  const select = async (statement: string, values: Record<string, string>): Promise<Selected | null> => {
    try {
      return await database.select(statement, values);
    } catch (error) {
      if (database.isMissingTable(error)) return null;
      if (error instanceof P6Failure) throw error;
      throw new P6Failure(
        `The P6 database cannot be read (${reasonOf(error)}).`,
        'These are the words of the database. Its user needs the right to SELECT from all tables of P6.',
      );
    }
  };

  const known = new Map<string, string[]>();
  const columnsOf = async (table: string) => {
    const columns =
      known.get(table) ?? (await select(`select * from ${fullName(table)} where 1 = 0`, {}))?.columns ?? [];
    known.set(table, columns);
    return columns;
  };

  return {
    has: async (table) => (await columnsOf(table)).length > 0,
    rows: async (table, condition, values = {}, fields) => {
      const all = (await columnsOf(table)).map((column) => ({ column: `"${column}"`, field: column.toLowerCase() }));
      // P6 only marks what is deleted, and clears it away later.
      const deletion = all.find(({ field }) => field === 'delete_date');
      const wanted = all.filter(({ field }) => (fields ? fields.includes(field) : !field.startsWith('delete_')));
      if (wanted.length === 0) return [];
      const expressions = wanted.map(({ column, field }) =>
        field.endsWith('_date') ? database.dateText(column) : column,
      );
      const selected = await select(
        `select ${expressions.join(', ')} from ${fullName(table)} where (${condition})${
          deletion ? ` and ${deletion.column} is null` : ''
        } order by 1`,
        values,
      );
      // Copies of one form, as the rows that are read from a file.
      const emptyRow: XerRow = Object.fromEntries(wanted.map(({ field }) => [field, '']));
      return (selected?.rows ?? []).map((cells) => {
        const row = { ...emptyRow };
        for (const [place, { field }] of wanted.entries()) row[field] = xerText(cells[place]);
        return row;
      });
    },
  };
}

function xerText(value: unknown): string {
  if (value == null) return '';
  const text = value instanceof Uint8Array ? decodeXerBytes(value) : String(value);
  // A row of an XER file is one line, in which DEL stands for the end of one.
  return /[\t\r\n]/.test(text) ? text.replace(/[\r\n]/g, '\x7f').replaceAll('\t', ' ') : text;
}
