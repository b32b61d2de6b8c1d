export type CompiledTemplate = (context?: unknown) => string;

/** Written on `render`: puts the compiled template on the class. */
export function Template(template: CompiledTemplate, property = 'template') {
  return (target: object, _method?: string, _descriptor?: PropertyDescriptor): void => {
    if (Object.hasOwn(target, property)) throw new Error(`Template prop: ${property} is already already exist`);
    Reflect.set(target, property, template);
  };
}
