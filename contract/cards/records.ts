import {
  array,
  type DecoderType,
  natural,
  number,
  object,
  oneOf,
  optional,
  string,
} from 'decoders';

import { objectOf } from '../values';
import type { BcgCardDocument } from './document';

export const cardRecord = object({
  id: string,
  title: string,
  /** "draft" can still be published, "published" can be shared; others are only shown. */
  status: string,
  /** Grows with each saved design. */
  version: natural,
  design: objectOf<BcgCardDocument>(),
});
export type BcgCardRecord = DecoderType<typeof cardRecord>;

/** What contacts get of a card besides its pictures. The design also holds what the owner has hidden. */
export const receivedCard = object({
  id: string,
  title: string,
  version: natural,
  design: object({ dimensions: object({ width: number, height: number }) }),
});
export type BcgContactCard = DecoderType<typeof receivedCard>;

export const cardVersion = object({ version: natural, title: string, savedAt: optional(string) });
export type BcgCardVersion = DecoderType<typeof cardVersion>;

/** Colours that go well with a logo. */
export const assetPalette = object({
  colors: array(object({ color: string })),
  suggested: optional(object({ background: string, text: string, accent: string })),
});
export type BcgAssetPalette = DecoderType<typeof assetPalette>;

export const assetKinds = ['logo', 'background', 'graphic'] as const;
export type AssetKind = (typeof assetKinds)[number];

export const imageTypes = ['image/png', 'image/jpeg', 'image/webp'] as const;
export type ImageType = (typeof imageTypes)[number];

/** 10 MiB. */
export const mostImageBytes = 10_485_760;

export const assetKindHeader = 'x-bcg-asset-kind';

/** The id of a card that is created or copied. Sent again with it, it is there once. */
export const newCardHeader = 'x-bcg-new-card';

const warning = object({ code: string, detail: string });
export type BcgDesignWarning = DecoderType<typeof warning>;

const recommendation = object({
  code: string,
  side: oneOf(['front', 'back']),
  detail: string,
  elementIds: array(string),
});
export type BcgDesignRecommendation = DecoderType<typeof recommendation>;

/** The server's check of a card's design. */
export const cardAnalysis = object({
  warnings: array(warning),
  recommendations: array(recommendation),
});
export type BcgCardAnalysis = DecoderType<typeof cardAnalysis>;

/** Nobody should get a card with one of these. */
export const blockingWarnings = [
  'LOW_TEXT_CONTRAST',
  'TEXT_OVERLAP',
  'TEXT_OVERFLOW',
  'OBJECT_CLIPPING',
];

/** An invitation to Orvanta that went out with a card. */
export const invitationAssociation = object({ invitationId: string, linkedAt: optional(string) });
export type BcgInvitationAssociation = DecoderType<typeof invitationAssociation>;

/** One person asks another one for a card. */
export const cardRequest = object({
  id: string,
  requesterId: string,
  recipientId: string,
  /** "pending" can still be answered; others are only shown. */
  status: string,
  expiresAt: string,
});
export type BcgCardRequest = DecoderType<typeof cardRequest>;
