/** For unit tests: the tags that keep the phone awake. */
export const heldTags = new Set<string>();

export const keepAwake = {
  async hold(tag: string): Promise<void> {
    heldTags.add(tag);
  },
  async release(tag: string): Promise<void> {
    heldTags.delete(tag);
  },
};
