/** How a module, which runs as a separate script, returns to the main app. */
export interface FeatureBridge {
  /** Returns to the Services tab. */
  closeFeature?(): Promise<unknown>;
  /** Opens the main app's route /feature-return. */
  openBaseRoute?(target: string, payloadJson: string): Promise<unknown>;
}

export type FeatureBridgeName = 'KelboFeatureBridge' | 'BrovikManagerFeatureBridge';
