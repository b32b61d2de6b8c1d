export type BuildKind = 'local' | 'development' | 'release';
