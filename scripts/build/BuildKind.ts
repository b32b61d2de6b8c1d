/** "local" is the product as users get it, but with this checkout's own keys; "development" is a development run. */
export type BuildKind = 'local' | 'development' | 'release';
