import type { RichNode } from './records';

const visibleWithoutText = new Set(['inline_image', 'horizontal_rule', 'page_break', 'table']);

const isRenderable = (node: RichNode | null): boolean =>
  node?.type === 'text'
    ? Boolean(node.text?.trim())
    : visibleWithoutText.has(node?.type ?? '') || hasRenderableLocalRichContent(node);

/** Whether there is anything to see: empty paragraphs and line breaks alone are nothing. */
export const hasRenderableLocalRichContent = (document?: RichNode | null): boolean =>
  Array.isArray(document?.content) && document.content.some(isRenderable);
