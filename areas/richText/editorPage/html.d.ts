/** The whole page with its engine, its style and its fonts: `scripts/build-editor-page.mjs` writes it. */
export declare const ORVANTA_RICH_EDITOR_HTML: string;
