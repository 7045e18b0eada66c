import { type Fields, timeOf } from '@/base/fields';
import { filled, mapFields, type RecordOf } from '../mapping/choices';
import { changeRow, listRows } from '../mapping/rows';

/** What others have told a person, as a business or as a client. */
const table = 'items';

const text = (name: string) => filled(name).or('');

const notice = {
  id: text('id'),
  type: text('type'),
  title: filled('title').or('Notification'),
  message: text('message'),
  /** Of the order, request, card or invoice that it is about. */
  sourceId: text('sourceId'),
  priority: filled('priority').or('normal'),
  read: filled('read').flag(),
  /** In milliseconds; 0 if unknown. */
  createdAt: filled<unknown>('createdAt', 'created_at').change((time) => timeOf(time) || 0),
};

export type BrovikNotice = RecordOf<typeof notice>;

export const noticeOf = (row: Fields): BrovikNotice => mapFields(notice, row);

/** The newest first, without what the person has told themselves. */
export async function listReceivedNotices(userId: string): Promise<BrovikNotice[]> {
  const where = { owner_id: userId };
  const rows = await listRows(table, { where, newest: 'created_at', limit: 100 });
  return rows.filter(({ sender_uid: sender }) => sender !== userId).map(noticeOf);
}

export const markNoticeRead = (id: string, readAt: number): Promise<Fields | null> =>
  changeRow(table, { id }, { read: true, readAt });
