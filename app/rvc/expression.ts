import jsep from 'jsep'
import { closedNames } from '../../common/records'
import { Service } from '../core/Service'

/** A parsed expression: gives its value over the object whose members are the names that it may use. */
type Expression = (names: object) => unknown

/** "$rootScope.ignition::moving::parked": an expression, and the keys of the branches that its value chooses from. */
export interface Conditional {
  value: Expression
  keys: string[]
}

export const expression = once((text): Expression => compile(jsep(text)))

export const conditional = once((text): Conditional => {
  const [first, ...keys] = text.split('::')
  return { value: expression(first), keys }
})

/** What is read with every frame, such as conditions, is parsed the first time only. */
export function once<T>(parse: (text: string) => T): (text: string) => T {
  const parsed = new Map<string, T>()
  return text => {
    const known = parsed.get(text)
    if (known !== undefined) return known
    const result = parse(text)
    parsed.set(text, result)
    return result
  }
}

/**
 * A member as data: a field or a getter, never an operation, nor a service that a device keeps. What a record lacks may be
 * in its `named`, the place of values whose names a configuration chose.
 */
export function readMember(record: unknown, key: unknown): unknown {
  const value = readName(record, key)
  return value instanceof Service ? undefined : value
}

function readName(record: unknown, key: unknown): unknown {
  const name = typeof key === 'number' ? key : String(key)
  if (closedNames.has(name)) return undefined
  const value = (record as Record<string, unknown>)[name]
  if (value !== undefined && typeof value !== 'function') return value
  return (record as { named?: Record<string, unknown> }).named?.[name]
}

/** The operands may be any values. They are typed as numbers only because the compiler wants that for `<` and `-`. */
const operators: Record<string, (a: number, b: number) => unknown> = {
  '===': (a, b) => a === b,
  '!==': (a, b) => a !== b,
  // biome-ignore lint/suspicious/noDoubleEquals: a configuration may compare a number with its text
  '==': (a, b) => a == b,
  // biome-ignore lint/suspicious/noDoubleEquals: a configuration may compare a number with its text
  '!=': (a, b) => a != b,
  '<': (a, b) => a < b,
  '<=': (a, b) => a <= b,
  '>': (a, b) => a > b,
  '>=': (a, b) => a >= b,
  '+': (a, b) => a + b,
  '-': (a, b) => a - b,
  '*': (a, b) => a * b,
  '/': (a, b) => a / b,
  '%': (a, b) => a % b,
}

/** The only calls: whether, and where, a list or a text holds something. */
const searches = new Map<string, (list: string, sought: string) => unknown>([
  ['includes', (list, sought) => list.includes(sought)],
  ['indexOf', (list, sought) => list.indexOf(sought)],
])

function compile(tree: jsep.Expression): Expression {
  const node = tree as jsep.CoreExpression
  switch (node.type) {
    case 'Literal':
      return () => node.value
    case 'Identifier':
      return compileName(node)
    case 'MemberExpression':
      return compileMember(node)
    case 'UnaryExpression':
      return compilePrefix(node)
    case 'BinaryExpression':
      return compileOperator(node)
    case 'ConditionalExpression': {
      const [test, yes, no] = [node.test, node.consequent, node.alternate].map(compile)
      return names => (test(names) ? yes(names) : no(names))
    }
    case 'CallExpression':
      return compileSearch(node)
    default:
      return refuse(node)
  }
}

function compileName({ name }: jsep.Identifier): Expression {
  return names => {
    const value = readName(names, name)
    if (value === undefined && !(name in names)) throw new ReferenceError(`No expression can name ${name}`)
    return value
  }
}

function compileMember({ object, property, computed }: jsep.MemberExpression): Expression {
  const record = compile(object)
  const { name } = property
  if (!computed) return names => readMember(record(names), name)
  const key = compile(property)
  return names => readMember(record(names), key(names))
}

function compilePrefix(node: jsep.UnaryExpression): Expression {
  const operand = compile(node.argument)
  if (node.operator === '!') return names => !operand(names)
  if (node.operator === '-') return names => -(operand(names) as number)
  return refuse(node)
}

function compileOperator(node: jsep.BinaryExpression): Expression {
  const left = compile(node.left)
  const right = compile(node.right)
  if (node.operator === '||') return names => left(names) || right(names)
  if (node.operator === '&&') return names => left(names) && right(names)
  const operator = operators[node.operator]
  if (!operator) return refuse(node)
  return names => operator(left(names) as number, right(names) as number)
}

function compileSearch(node: jsep.CallExpression): Expression {
  const { object, property, computed } = node.callee as jsep.MemberExpression
  const search = searches.get(property?.name as string)
  if (!search || computed || node.arguments.length !== 1) return refuse(node)
  const list = compile(object)
  const sought = compile(node.arguments[0])
  return names => {
    const searched = list(names)
    if (Array.isArray(searched) || typeof searched === 'string')
      return search(searched as string, sought(names) as string)
    throw new TypeError('Only lists and texts are searched')
  }
}

function refuse({ type, operator = '' }: jsep.Expression): never {
  throw new SyntaxError(`No expression can hold a ${type} ${operator}`)
}
