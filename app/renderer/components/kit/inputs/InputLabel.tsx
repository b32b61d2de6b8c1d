/*
 * Labels a field and marks a required one with a star. Screen readers skip the star, so the field
 * must announce the requirement itself.
 */
import clsx from 'clsx';
import { Typography, type TypographyProps } from '../basics';
import styles from './fields.module.css';

export function InputLabel({ required = false, className, children, ...rest }: TypographyProps) {
  return (
    <Typography {...rest} component="label" className={clsx(styles.label, className)}>
      {children}
      {required && (
        <span className={styles.required} aria-hidden="true">
          *
        </span>
      )}
    </Typography>
  );
}
