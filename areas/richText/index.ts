export { EMPTY_ORVANTA_RICH_DOCUMENT, normalizeOrvantaRichDocument } from './document/document';
export { ORVANTA_FONT_CATALOG, type OrvantaFont } from './document/fonts';
export { isPlainDocument } from './document/isPlainDocument';
export { plainTextFromOrvantaDocument } from './document/plainText';
export type * from './document/records';
export {
  assertOrvantaRichDocumentSendable,
  hasRenderableOrvantaRichContent,
} from './document/sendCheck';
export { clearRichDraft, loadRichDraft, type RichDraft, saveRichDraft } from './drafts';
export {
  type EngineNode,
  engineToOrvantaDocument,
  orvantaToEngineDocument,
} from './engine';
export {
  createOrvantaRichEnvelope,
  ORVANTA_RICH_CONTENT_TYPE,
  ORVANTA_RICH_CONTENT_VERSION,
  ORVANTA_RICH_FEATURE_VERSION,
  ORVANTA_RICH_SCHEMA_VERSION,
  type OrvantaRichEnvelope,
  parseOrvantaRichEnvelope,
  serializeOrvantaRichEnvelope,
} from './envelope';
export type { MediaKey } from './pictures/mediaFile';
export { forgetRichPicture } from './pictures/openPicture';
export {
  cloneRichDocumentForForward,
  compactMessagePreview,
  firstRichImage,
  richImagesOf,
  richMessagePlainFallback,
} from './previews';
