import {
  array,
  boolean,
  type DecoderType,
  nullable,
  number,
  object,
  regex,
  string,
  unknown,
  uuid,
} from 'decoders';

import { pathsWith } from './api';
import { procedure } from './procedures';
import { text } from './values';

const tryOnPath = pathsWith({ service: 'media', deadline: 60_000, maxBody: 6_000_000 });

/** The service that puts a fabric and a style on somebody's photo. */
export const tamselKey = 'tamsel2m';

const pricing = object({ totalAmount: number, currency: string, billable: boolean });
export type TamselPricing = DecoderType<typeof pricing>;

export const listTryOnServices = tryOnPath('GET /tryon/services', {
  reply: { services: array(object({ key: string, pricing: nullable(pricing) })) },
});

const picture = nullable(
  regex(/^data:image\/(jpeg|png);base64,[\w+/]+=*$/, 'Must be a picture in a data: address'),
);

const look = {
  /** For services that have no session. Orvanta's goes by the session. */
  ownerUid: string,
  mode: string,
  instruction: string,
  bodyImage: picture,
  fabricImage: picture,
  designImage: picture,
  /** As it was given to `beginLook`, which may have failed. */
  lookId: uuid,
};

const analysis = { analysisText: text, analysisJson: unknown, renderInstruction: text };

export const analyzeLook = tryOnPath('POST /tryon/tamsel2m/analyze', {
  request: look,
  reply: analysis,
});

export const renderLook = tryOnPath('POST /tryon/tamsel2m/render', {
  request: { ...look, ...analysis },
  reply: { imageUrl: text },
});

/** Opens the person's account at the first time. */
export const openCreditAccount = procedure('tryon_open_account', {}).returns<{
  balance: number;
}>();

interface LookCharge {
  status: 'free' | 'paid_by_tryon_credit' | 'funding_required';
  /** In naira. */
  amount: number;
  currency: string;
  /** What is left, in credits. */
  balance: number;
}

/** `p_price` is the one that the person was shown, or 0. */
export const beginLook = procedure('tryon_begin_look', {
  p_id: 'uuid',
  p_prompt: 'text',
  p_price: 'numeric',
}).returns<LookCharge>();

/** For a look without a picture. It has one if only the answer was lost. */
export const endLook = procedure('tryon_end_look', {
  p_id: 'uuid',
  p_error: 'text',
}).returns<{ picture: string | null }>();
