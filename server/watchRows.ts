import type { Fields } from '@/base/fields';
import { supabase } from './client';
import { keepChannel } from './keepChannel';

export interface WatchedRows {
  /** Start of the channel's name. A random end keeps a new channel apart from the one before it. */
  name: string;
  /** A filter for each table, such as "user_id=eq.1"; "" for all rows that the person may read. */
  tables: Readonly<Record<string, string>>;
  /** A deleted row is empty. */
  onChange: (event: 'INSERT' | 'UPDATE' | 'DELETE', row: Fields, table: string) => void;
  /** Changes may have been missed, as the connection is new or had an error. */
  onGap?: () => void;
}

/** Reports changes of rows, also after the connection was lost. Returns the function that ends it. */
export function watchRows({ name, tables, onChange, onGap }: WatchedRows): () => void {
  let isActive = true;
  const create = () => {
    const channel = supabase.channel(`${name}_${Math.random().toString(36).slice(2)}`);
    for (const [table, filter] of Object.entries(tables)) {
      const rows = { event: '*', schema: 'public', table, ...(filter && { filter }) } as const;
      channel.on('postgres_changes', rows, ({ eventType, new: row }) => {
        if (isActive) onChange(eventType, row, table);
      });
    }
    return channel;
  };
  const { leave } = keepChannel(create, () => onGap?.());
  return () => {
    isActive = false;
    leave();
  };
}
