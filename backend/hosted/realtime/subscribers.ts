import type { Change, ChangeFilter } from './changes';

interface Subscriber {
  filters: ChangeFilter[];
}

const placeOf = (table: string, column: string, value: unknown) => `${table} ${column}=${value}`;

/** Most want the rows of one person or one conversation. Numbers have several spellings. */
function placeOfFilter({ table, filter = '' }: ChangeFilter): string {
  if (!table || table === '*') return '*';
  const [, column, value] = /^([^=]+)=eq\.(.*)$/s.exec(filter) ?? [];
  return column && value && Number.isNaN(Number(value)) ? placeOf(table, column, value) : table;
}

/** Finds those who may want a change, however many others there are. */
export class Subscribers<Member extends Subscriber> {
  private readonly places = new Map<string, Set<Member>>();

  add(member: Member): void {
    for (const place of member.filters.map(placeOfFilter)) {
      const members = this.places.get(place) ?? new Set();
      this.places.set(place, members.add(member));
    }
  }

  remove(member: Member): void {
    for (const place of member.filters.map(placeOfFilter)) {
      const members = this.places.get(place);
      members?.delete(member);
      if (!members?.size) this.places.delete(place);
    }
  }

  /** Their filters still decide. */
  of({ table, newRow, oldRow }: Change): Set<Member> {
    const values = Object.entries(newRow ?? oldRow ?? {});
    const places = ['*', table, ...values.map(([column, value]) => placeOf(table, column, value))];
    return new Set(places.flatMap((place) => [...(this.places.get(place) ?? [])]));
  }
}
