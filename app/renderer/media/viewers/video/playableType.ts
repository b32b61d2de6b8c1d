/** The engine turns QuickTime down by its name, though it plays what such files hold. */
export function playableType(mimeType: string | undefined): string | undefined {
  return mimeType === 'video/quicktime' ? 'video/mp4' : mimeType;
}
