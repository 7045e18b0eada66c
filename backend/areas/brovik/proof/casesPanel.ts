/*
 * Lists up to 50 reported problems that are open or still have a return under way, those with an
 * overdue return first, and gives the office its actions on them. One query gathers the case, its
 * payment, its last written message and its return. The row's key comes from refundKey, and
 * subjectOf gets from it the case id that the database functions need.
 */
import { inWords } from '../../../../base/inWords';
import type { DevPanel } from '../../area';
import {
  type Refundable,
  refundBy,
  refundColumns,
  refundKey,
  refundOffers,
  subjectOf,
} from '../../wallet/refunds';

interface CaseRow extends Refundable {
  number: string;
  reason: string;
  outcome: string;
  client: string;
  business: string;
  words: string;
  isOpen: boolean;
  /** Where its return stands, if there is one under way. */
  returned: string | null;
  /**
   * True when the deadline of the return's present step has passed: handing over, then transit,
   * then inspection. Without a return the deadline is null, and the query's coalesce makes this
   * false.
   */
  isLate: boolean;
}

const refund = refundBy('refund_case');

export const casesPanel: DevPanel = {
  id: 'tailoring-cases',
  title: 'Reported problems',
  hint: 'Here you are the office, which answers clients and tailors, approves and ends returns, gives money back and ends cases.',
  async rows({ database }) {
    // The left joins keep cases that have no payment or no return. A case that has ended stays in
    // the list while its return is under way, since the office may still have to end that.
    const cases = await database.query<CaseRow>(
      `select report.id, ${refundColumns}, case_reference as number, issue_reason as reason, report.requested_outcome as outcome,
         display_name_of(customer_uid::uuid) as client, display_name_of(tb_uid::uuid) as business,
         (select body from brovik_case_messages
          where case_id = report.id and body <> '' order by sent_at desc limit 1) as words,
         is_open(report) as "isOpen", back.status as returned, coalesce(case
           when return_handover_at is null then handover_deadline_at
           when tb_received_at is null then transit_deadline_at
           when inspection_completed_at is null then inspection_deadline_at
         end < now(), false) as "isLate"
       from brovik_dispute_cases report
       left join lateral payment_of_case(report.id) due on true
       left join brovik_returns back
         on customer_care_ticket_id = report.id::text and is_under_way(back)
       where is_open(report) or back.id is not null
       order by "isLate" desc, report.updated_at desc limit 50`,
    );
    // Without a return, returned is null, which drops its part from the details and, in an open
    // case, offers the approval. Ending a return stands outside the isOpen part, because a return
    // can outlast its case.
    return cases.map(({ id, returned, isLate, ...report }) => ({
      key: refundKey(id, report),
      title: `${report.number}: ${inWords(report.reason)}`,
      details: [
        `${report.client} and ${report.business}`,
        `wanted: ${inWords(report.outcome)}`,
        returned && `return: ${inWords(returned)}${isLate ? ', and its time is over' : ''}`,
        `“${report.words}”`,
      ]
        .filter(Boolean)
        .join(' · '),
      actions: {
        ...(report.isOpen && {
          answer: {
            label: 'Answer…',
            asks: 'Your answer',
            example: 'Please send a photo of the seam.',
          },
          ...(!returned && { approveReturn: 'Approve a return' }),
          ...refundOffers({ id, ...report }),
          resolve: 'End the case',
        }),
        ...(returned && { endReturn: 'End the return' }),
      },
    }));
  },
  actions: {
    answer: ({ database }, key, words) =>
      database.query('select answer_case($1, $2)', [subjectOf(key), words]),
    approveReturn: ({ database }, key) =>
      database.query('select approve_return($1)', [subjectOf(key)]),
    endReturn: ({ database }, key) => database.query('select end_return($1)', [subjectOf(key)]),
    refundPrice: refund,
    refundAll: refund,
    refund,
    resolve: ({ database }, key) => database.query('select resolve_case($1)', [subjectOf(key)]),
  },
};
