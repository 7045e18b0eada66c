export { EMPTY_ORVANTA_RICH_DOCUMENT, normalizeOrvantaRichDocument } from './document';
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
export { ORVANTA_FONT_CATALOG, type OrvantaFont } from './fonts';
export { plainTextFromOrvantaDocument } from './plainText';
export {
  cloneRichDocumentForForward,
  compactMessagePreview,
  firstRichImage,
  richMessagePlainFallback,
} from './previews';
export type * from './records';
export { assertOrvantaRichDocumentSendable, hasRenderableOrvantaRichContent } from './sendCheck';
