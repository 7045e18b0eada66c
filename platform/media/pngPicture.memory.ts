/** Unit tests have no pictures to draw. */
export const pngOf = async (uri: string) => uri;
