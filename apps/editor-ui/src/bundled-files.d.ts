/* What tests and benchmarks import beside code. */
declare module "*?url" {
  const address: string;
  export default address;
}
declare module "*.css" {
  const text: string;
  export default text;
}
declare module "*/dist/browser/main.js" {
  const text: string;
  export default text;
}
