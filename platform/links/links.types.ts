/** Addresses of the app's own scheme. */
export interface Links {
  /** The link that opened the app. */
  readOpening(): Promise<string | null>;
  /** Returns the function that ends the subscription. */
  onOpen(handler: (link: string) => void): () => void;
}
