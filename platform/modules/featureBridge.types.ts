/** How a feature, which runs as a script of its own, hands the screen back to the main app. */
export interface FeatureBridge {
  /** Returns to where the feature was opened: the Services tab. */
  closeFeature?(): Promise<unknown>;
  /** Brings the main app to the front on its route /feature-return. */
  openBaseRoute?(target: string, payloadJson: string): Promise<unknown>;
}

export type FeatureBridgeName = 'KelboFeatureBridge' | 'BrovikManagerFeatureBridge';
