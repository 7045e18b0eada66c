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
}

const refund = refundBy('refund_case');

export const casesPanel: DevPanel = {
  id: 'tailoring-cases',
  title: 'Reported problems',
  hint: 'Here you are the office, which answers clients and tailors, approves returns, gives money back and ends cases.',
  async rows({ database }) {
    const cases = await database.query<CaseRow>(
      `select report.id, ${refundColumns}, case_reference as number, issue_reason as reason, requested_outcome as outcome,
         display_name_of(customer_uid::uuid) as client, display_name_of(tb_uid::uuid) as business,
         (select body from brovik_case_messages
          where case_id = report.id and body <> '' order by sent_at desc limit 1) as words
       from brovik_dispute_cases report
       left join lateral payment_of_case(report.id) due on true
       where is_open(report)
       order by report.updated_at desc limit 50`,
    );
    return cases.map(({ id, number, reason, outcome, client, business, words, ...payment }) => ({
      key: refundKey(id, payment),
      title: `${number}: ${inWords(reason)}`,
      details: `${client} and ${business} · wanted: ${inWords(outcome)} · “${words}”`,
      actions: {
        answer: {
          label: 'Answer…',
          asks: 'Your answer',
          example: 'Please send a photo of the seam.',
        },
        approveReturn: 'Approve a return',
        ...refundOffers({ id, ...payment }),
        resolve: 'End the case',
      },
    }));
  },
  actions: {
    answer: ({ database }, key, words) =>
      database.query('select answer_case($1, $2)', [subjectOf(key), words]),
    approveReturn: ({ database }, key) =>
      database.query('select approve_return($1)', [subjectOf(key)]),
    refundPrice: refund,
    refundAll: refund,
    refund,
    resolve: ({ database }, key) => database.query('select resolve_case($1)', [subjectOf(key)]),
  },
};
