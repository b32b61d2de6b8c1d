export * from './escaping';
export * from './isVersionAtLeast';
export * from './safeHref';
