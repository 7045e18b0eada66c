import type { BcgCardDocument, CardSide } from './document';

export interface BcgCardRecord {
  id: string;
  title: string;
  /** "draft" can still be published, "published" can be shared; others are only shown. */
  status: string;
  /** Grows with each saved design. */
  version: number;
  design: BcgCardDocument;
}

export interface BcgCardVersion {
  version: number;
  title: string;
  savedAt?: string;
}

/** Colours that go well with a logo. */
export interface BcgAssetPalette {
  colors: { color: string }[];
  suggested?: { background: string; text: string; accent: string };
}

export type AssetKind = 'logo' | 'background' | 'graphic';

export const imageTypes = ['image/png', 'image/jpeg', 'image/webp'] as const;
export type ImageType = (typeof imageTypes)[number];

/** 10 MiB. */
export const mostImageBytes = 10_485_760;

export const assetKindHeader = 'x-bcg-asset-kind';

export interface BcgDesignWarning {
  code: string;
  detail: string;
}

export interface BcgDesignRecommendation {
  code: string;
  side: CardSide;
  detail: string;
  elementIds: string[];
}

/** The server's check of a card's design. */
export interface BcgCardAnalysis {
  warnings: BcgDesignWarning[];
  recommendations: BcgDesignRecommendation[];
}

/** Nobody should get a card with one of these. */
export const blockingWarnings = [
  'LOW_TEXT_CONTRAST',
  'TEXT_OVERLAP',
  'TEXT_OVERFLOW',
  'OBJECT_CLIPPING',
];

/** An invitation to Orvanta that went out with a card. */
export interface BcgInvitationAssociation {
  invitationId: string;
  linkedAt?: string;
}

/** One person asks another one for a card. */
export interface BcgCardRequest {
  id: string;
  requesterId: string;
  recipientId: string;
  /** "pending" can still be answered; others are only shown. */
  status: string;
  expiresAt: string;
}
