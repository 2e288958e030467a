import type { Sql } from './database';

/**
 * A record of which there is one, by name, such as what an administrator has set. Secrets in it are sealed. In a
 * transaction it stays as it is until the end.
 */
export async function readSetting<Value>(sql: Sql, name: string): Promise<Value | undefined> {
  const [row] = await sql.query<{ value: Value }>('select value from settings where name = $1 for update', [name]);
  return row?.value;
}

export async function writeSetting(sql: Sql, name: string, value: unknown): Promise<void> {
  await sql.query(
    'insert into settings (name, value) values ($1, $2) on conflict (name) do update set value = excluded.value',
    [name, JSON.stringify(value)],
  );
}
