/**
 * Gives each text style a short key, then looks up the HTML tag and the CSS class for that key.
 * The value 'body12b', for instance, leads to 'p' in one table and 'typography-body-12-bold' in
 * the other. Both tables are typed by the union of keys, so a new style without a tag or a class
 * does not compile.
 */
export const FONT_TYPE = {
  HEADER_22_BOLD: 'header22b',
  HEADER_16_BOLD: 'header16b',
  BODY_10: 'body10',
  BODY_12: 'body12',
  BODY_12_BOLD: 'body12b',
  BODY_13: 'body13',
  BODY_13_BOLD: 'body13b',
  BODY_14: 'body14',
  BODY_14_BOLD: 'body14b',
  BUTTON_11_BOLD: 'button11b',
} as const;

export const TYPOGRAPHY_TYPE = { ...FONT_TYPE, INHERIT: 'inherit' } as const;
export type TypographyType = (typeof TYPOGRAPHY_TYPE)[keyof typeof TYPOGRAPHY_TYPE];

export const tags = {
  header22b: 'h1',
  header16b: 'h2',
  body10: 'p',
  body12: 'p',
  body12b: 'p',
  body13: 'p',
  body13b: 'p',
  body14: 'p',
  body14b: 'p',
  button11b: 'span',
  inherit: 'span',
} as const satisfies Record<TypographyType, string>;

export const typographyClasses: Record<TypographyType, string> = {
  header22b: 'typography-header-22-bold',
  header16b: 'typography-header-16-bold',
  body10: 'typography-body-10',
  body12: 'typography-body-12',
  body12b: 'typography-body-12-bold',
  body13: 'typography-body-13',
  body13b: 'typography-body-13-bold',
  body14: 'typography-body-14',
  body14b: 'typography-body-14-bold',
  button11b: 'typography-button-11-bold',
  inherit: 'typography-inherit',
};
