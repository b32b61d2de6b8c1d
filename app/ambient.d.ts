/** Templates are compiled by the build, so that no page ever makes code from text. */
declare module '*.hbs' {
  const template: (context?: unknown) => string;
  export default template;
}
