import { type Decoder, nullish, oneOf, string } from 'decoders';

import { type ApiPath, pathsWith, type ValueOf } from '../api';

const minute = 60_000;

/** A path of the business network. Uploads take `deadline: 3 * minute`. */
export const kelboPath = pathsWith({ service: 'kelbo', envelope: 'data', deadline: minute });

const capacities = ['personal', 'professional', 'business-representative'] as const;
type KelboCapacity = (typeof capacities)[number];

/** In which capacity somebody acts, and for which business. Every action says so. */
export interface KelboActingContext {
  capacity: KelboCapacity;
  /** Only with "business-representative". */
  actingBusinessId?: string | null;
}

const acting = { capacity: oneOf(capacities), actingBusinessId: nullish(string) };

type Shape = Record<string, Decoder<unknown>>;
type None = Record<never, never>;

export type KelboAction<Request, Reply> = ApiPath<KelboActingContext & Request, Reply>;

/**
 * What somebody does in a capacity:
 *
 *     kelboAction('enquiry.reply', { request: { enquiryId: uuid, message: string } })
 */
export const kelboAction = <
  Request extends Shape = None,
  Reply extends Shape | Decoder<unknown> = None,
>(
  action: string,
  { request, reply }: { request?: Request; reply?: Reply } = {},
) =>
  kelboPath('POST /acting-capacity', {
    action,
    request: { ...acting, ...request },
    reply,
  }) as unknown as KelboAction<ValueOf<Request>, ValueOf<Reply>>;
