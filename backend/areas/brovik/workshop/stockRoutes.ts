/*
 * Lists a business's materials that are not archived, newest first, and applies changes to them. A
 * change is checked only for its outer form here; the database function `apply_stock_event` does
 * the rest and reports refusals by error code.
 */
import { oneOf } from 'decoders';

import { recordPath, stockActions } from '../../../../contract/tailoringRecords';
import type { Answer } from '../../answer';
import { type Backend, Refusal } from '../../area';
import { fieldsOf } from '../../fields';

const actions = oneOf(stockActions);

/** The materials of the business that asks. */
export function answerStock(answer: Answer, { database }: Backend): void {
  answer(recordPath('GET inventory'), (_request, { me }) =>
    database.query(
      `select * from brovik_inventory where owner_uid = $1 and archived_at_ms is null
       order by created_at_ms desc`,
      [me],
    ),
  );

  answer(recordPath('POST inventory-action'), async ({ id, eventId, action, data }, { me }) => {
    if (!id || !eventId || !actions.decode(action).ok) {
      throw new Refusal(400, 'bad_request', 'This is no change of a material.');
    }
    // The order must match the function's parameters. The owner is the person who asks, not a
    // field of the request.
    const event = [me, id, eventId, action, JSON.stringify(fieldsOf(data))];
    try {
      const [item] = await database.query(
        'select * from apply_stock_event($1, $2, $3, $4, $5)',
        event,
      );
      return item;
    } catch (error) {
      const { code, message } = fieldsOf(error);
      // Only these two codes become refusals, with the database's own message. Any other error,
      // such as a lost connection, has no entry and is thrown on unchanged.
      const status = { PT404: 404, PT409: 409 }[String(code)];
      throw status ? new Refusal(status as 409, String(code), String(message)) : error;
    }
  });
}
