/** Tests have no pictures to make smaller: the copy is the picture itself. */
export const reducePicture = async (address: string) => ({ address, width: 100, height: 100 });

export const copyPicture = async ({ uri, mime }: { uri: string; mime: string }) => ({ uri, mime });
