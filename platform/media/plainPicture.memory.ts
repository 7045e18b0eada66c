/** Unit tests have no pictures to draw. */
export const plainPicture = async (uri: string, type: string) => ({ uri, type });
